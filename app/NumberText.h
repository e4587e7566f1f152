#pragma once

#include <cstdint>
#include <string>

// A number as the player's language writes it: 12,345 in English, 12.345 in German.
std::string NumberText(int64_t number);
