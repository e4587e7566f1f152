/*
 * Answers text ids from the table of the current language and carries a change of language through
 * the game. OnInstance makes GetTerm the source of Terms; SetLanguage then loads the table, stores
 * the choice, sets the reading direction and refreshes the terms. Listeners hear of it from a
 * routine: onLanguageChange at the end of the frame, OnLanguageUpdate half a second after.
 */
#include "app/LocalizationManager.h"

#include <algorithm>
#include <cctype>

#include "base/Log.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"

COMPONENT(LocalizationManager);

namespace {

constexpr const char* kLanguageCode = "LangugeCode";

// A text with places for values and a lone brace besides: the brace is meant as one.
std::string WithLoneBracesDoubled(const std::string& text) {
  // "{ {0}" has two opening braces and one closing, so it becomes "{{ {0}": a brace before a digit
  // stays single. A text without {0} is returned as it is.
  bool hasLoneBrace = std::ranges::count(text, '{') > std::ranges::count(text, '}');
  if (!hasLoneBrace || text.find("{0}") == std::string::npos) return text;
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    result += text[i];
    bool isPlace = i + 1 < text.size() && std::isdigit(static_cast<unsigned char>(text[i + 1]));
    if (text[i] == '{' && !isPlace) result += '{';
  }
  return result;
}

}  // namespace

int LanguageProperties::LangugeCode() {
  return Of<Device>().Plain().GetInt(kLanguageCode);
}

void LanguageProperties::SetLangugeCode(int code) {
  Of<Device>().Plain().Set(kLanguageCode, code);
}

void LocalizationManager::OnInstance() {
  Of<Terms>().find = [this](const std::string& id) { return GetTerm(id); };
}

std::string LocalizationManager::GetTerm(const std::string& id) const {
  if (auto text = texts.Find(id))
    return IsRightToLeft(currentLanguage) ? *text : WithLoneBracesDoubled(*text);
  Log::Warning("Localization Key not found, Key : {}", id);
  return {};
}

void LocalizationManager::SetLanguage(LanguageType language) {
  if (language == currentLanguage || !texts.LoadLocalizedData(language)) return;
  // Set before the refresh, so that GetTerm treats braces by the new language from then on.
  currentLanguage = language;
  LanguageProperties::SetLangugeCode(int(language));
  Of<Templates>().SetRightToLeft(IsRightToLeft(language));
  Of<Terms>().Refresh();
  routineSetLanguage = SetLanguageWithDelay();
}

void LocalizationManager::SetLanguage() {
  routineSetLanguage.Stop();
  routineSetLanguage = SetLanguageWithDelay();
}

Routine LocalizationManager::SetLanguageWithDelay() {
  // With nobody on onLanguageChange, OnLanguageUpdate isn't raised either.
  if (onLanguageChange.IsEmpty()) co_return;
  Log::Info("onLanguageChange.GetInvocationList : {}", onLanguageChange.Count());
  co_await FrameEnd();
  onLanguageChange();
  co_await Seconds(0.5);
  OnLanguageUpdate();
}
