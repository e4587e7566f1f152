#pragma once

#include <string>

// Lets the player tell friends what they have built. The link in it says by its last sign what that was.
void Brag(const std::string& built, char kind);
