#pragma once

#include <string>

// What others find who follow the player into the game. Its last sign says what they were told of.
std::string ShareLink(char kind);

// Lets the player tell friends what they have built or won, in the words of that term.
void Brag(const char* term, const std::string& what, char kind);
