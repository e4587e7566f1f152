#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "app/LanguageType.h"
#include "engine/Engine.h"

struct LocalizationDatum {
  std::string Key, Value;
  RECORD(Key, Value)
};

// A text table as it stands in its file.
struct LocalizationDatumJsonClass {
  std::vector<LocalizationDatum> localisationData;
  RECORD(localisationData)
};

// The text tables that came with the app.
struct ResourceHandler {
  // What the table of that name holds; none, and a line in the log, when there is no such table.
  std::optional<std::string> GetTextAsset(const std::string& name) const;
  std::string folder = Engine::Folder() + "/texts";
};

// The texts of the current language, by their id.
class LocalizationDataHandler {
 public:
  enum class LanguageDataStatus { NOT_READY, READY };

  // Takes the place of the texts of the language before. False when it has none; then those stay.
  bool LoadLocalizedData(LanguageType language);
  bool GetData(const std::string& id) const { return Find(id) != nullptr; }
  const std::string* Find(const std::string& id) const;
  static std::string GetFileName(LanguageType language);

  LanguageDataStatus langDataStatus = LanguageDataStatus::NOT_READY;

 private:
  std::unordered_map<std::string, std::string> languageDictionary;
};
