/*
 * Reads a language's JSON table into a map for lookup by id, and drops the texts before it only
 * once the new table has been read and parsed.
 */
#include "app/LocalizationDataHandler.h"

#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"

std::optional<std::string> ResourceHandler::GetTextAsset(const std::string& name) const {
  auto table = Files::Read(folder + "/" + name + ".json");
  if (!table) Log::Error("TextAsset Not Found in Resources : {}", name);
  return table;
}

std::string LocalizationDataHandler::GetFileName(LanguageType language) {
  const std::string& name = NameOf(language);
  // A language without a name reads LocalizationData_Default.json.
  return name.empty() ? "Default" : name;
}

bool LocalizationDataHandler::LoadLocalizedData(LanguageType language) {
  auto table = Of<ResourceHandler>().GetTextAsset("LocalizationData_" + GetFileName(language));
  LocalizationDatumJsonClass localizationData;
  if (!table || !ReadJson(*table, localizationData)) return false;
  Log::Info("LoadLocalizedData {}", GetFileName(language));
  languageDictionary.clear();
  // The tables write a line break as a backslash and an n, which becomes a real one here. Of two
  // entries with the same key the first stays, since emplace doesn't overwrite.
  for (auto& [key, value] : localizationData.localisationData)
    languageDictionary.emplace(key, Replace(value, "\\n", "\n"));
  langDataStatus = LanguageDataStatus::READY;
  return true;
}

const std::string* LocalizationDataHandler::Find(const std::string& id) const {
  auto found = languageDictionary.find(id);
  return found == languageDictionary.end() ? nullptr : &found->second;
}
