#pragma once

#include <string>

#include "app/LanguageType.h"
#include "app/LocalizationDataHandler.h"
#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"

// The language code that survives restarts.
struct LanguageProperties {
  static int LangugeCode();
  static void SetLangugeCode(int code);
};

// The language of the game. It gives every text widget the texts of its ids, turns the screens round for
// languages that are read from the right, and tells whoever else wants to know of a change.
class LocalizationManager : public WholeRun<LocalizationManager> {
 public:
  // The text of an id, empty when there is none. Texts stay in reading order in every language: the text
  // widget alone shapes, orders and wraps them.
  std::string GetTerm(const std::string& id) const;
  bool HasTerm(const std::string& id) const { return texts.GetData(id); }

  // A language without texts is refused, and the one before stays.
  void SetLanguage(LanguageType language);
  // Announces the current language again.
  void SetLanguage();
  LanguageType CurrentLanguage() const { return currentLanguage; }

  Event<> onLanguageChange;
  Event<> OnLanguageUpdate;  // half a second later

 private:
  void OnInstance() override;
  Routine SetLanguageWithDelay();

  LanguageType currentLanguage = LanguageType::None;
  LocalizationDataHandler texts;
  Routine routineSetLanguage;
};
