#pragma once

#include <string>

// Lets the player tell friends what they have built or won, in the words of that term. The link in it says by
// its last sign what it was.
void Brag(const char* term, const std::string& what, char kind);
