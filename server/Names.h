#pragma once

#include <string>

// What a player writes for others to read, without what could do harm there.
std::string CleanName(const std::string& name);
// A country's code of two letters, or "null".
std::string CleanCountry(const std::string& code);
