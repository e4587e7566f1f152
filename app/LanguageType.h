#pragma once

#include "base/Record.h"

// The languages, in the order of their choice; the value is what preferences and the settings keep.
enum class LanguageType { None = -1, EN, ES, DE, FR, IT, NL, PT, ID, AR, ML, PTB, UR, HI };
ENUM_NAMES(LanguageType, EN, ES, DE, FR, IT, NL, PT, ID, AR, ML, PTB, UR, HI)

// What its speakers call it, and its flag.
inline constexpr struct {
  const char *name, *flag;
} kLanguages[] = {
    {"English", "🇬🇧"},  {"Español", "🇪🇸"},    {"Deutsch", "🇩🇪"},         {"Français", "🇫🇷"},
    {"Italiano", "🇮🇹"}, {"Nederlands", "🇳🇱"}, {"Português", "🇵🇹"},       {"Indonesia", "🇮🇩"},
    {"عربي", "🇸🇦"},     {"Melayu", "🇲🇾"},     {"PortuguêsBrasil", "🇧🇷"}, {"اردو", "🇵🇰"},
    {"Hindi", "🇮🇳"},
};

inline bool IsRightToLeft(LanguageType language) {
  return language == LanguageType::AR || language == LanguageType::UR;
}
