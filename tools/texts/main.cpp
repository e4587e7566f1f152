// varnel-texts FROM TO: makes the text table of each language from the tables of the rooms, in which all
// languages stand side by side:
//
//   # A comment
//   room.what-it-is
//     EN Hello {0}
//     ES Hola {0}
//     ...
//
// "\n" is a line break. An id that stands twice and a missing translation are faults, and nothing is written.
#include <cstdio>
#include <map>
#include <unordered_map>

#include "app/LanguageType.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Text.h"

namespace {

// French has a space before these marks. No line ends there.
std::string WithMarksKept(std::string words) {
  for (std::string mark : {"!", "?", ":", ";", "»", "…"}) words = Replace(words, " " + mark, "\u00A0" + mark);
  return Replace(words, "« ", "«\u00A0");
}

struct Entry {
  std::string id, where;
  std::map<LanguageType, std::string> words;
};

class Tables {
 public:
  void Read(const std::string& file) {
    auto lines = Split(Files::Read(file).value_or(""), '\n');
    for (size_t i = 0; i < lines.size(); ++i) {
      where = file + ":" + std::to_string(i + 1);
      std::string_view line = Trim(lines[i]);
      if (line.empty() || line[0] == '#') continue;
      if (lines[i][0] == ' ')
        Translate(line);
      else
        Begin(std::string(line));
    }
    Finish();
  }

  bool Write(const std::string& folder) const {
    for (LanguageType language : AllOf<LanguageType>()) {
      Json texts = Json::MakeArray();
      for (auto& entry : entries)
        texts.Add(Json::MakeObject({{"Key", entry.id}, {"Value", entry.words.at(language)}}));
      Json table = Json::MakeObject({{"localisationData", texts}});
      if (!Files::Write(folder + "/LocalizationData_" + NameOf(language) + ".json", table.Dump()))
        return false;
    }
    return true;
  }

  bool AreFine() const { return faults == 0; }

 private:
  void Begin(std::string id) {
    Finish();
    auto [first, isNew] = places.emplace(id, where);
    if (!isNew) Fault(where, "\"" + id + "\" stands already in " + first->second);
    entries.push_back({std::move(id), where, {}});
    isOpen = true;
  }

  void Translate(std::string_view line) {
    size_t end = std::min(line.find(' '), line.size());
    std::string code(line.substr(0, end)), words(Trim(line.substr(end)));
    for (LanguageType language : AllOf<LanguageType>())
      if (NameOf(language) == code) {
        if (!isOpen) return Fault(where, "a translation without an id above it");
        if (!words.empty() && !entries.back().words.emplace(language, WithMarksKept(words)).second)
          Fault(where, "\"" + entries.back().id + "\" has " + code + " twice");
        return;
      }
    Fault(where, "\"" + code + "\" is no language");
  }

  void Finish() {
    if (!isOpen) return;
    isOpen = false;
    std::string missing;
    for (LanguageType language : AllOf<LanguageType>())
      if (!entries.back().words.contains(language)) missing += " " + NameOf(language);
    if (!missing.empty()) Fault(entries.back().where, "\"" + entries.back().id + "\" lacks" + missing);
  }

  void Fault(const std::string& at, const std::string& what) {
    std::fprintf(stderr, "%s: error: %s\n", at.c_str(), what.c_str());
    ++faults;
  }

  std::vector<Entry> entries;
  std::unordered_map<std::string, std::string> places;  // where an id stands
  std::string where;
  bool isOpen = false;
  int faults = 0;
};

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) return std::fprintf(stderr, "varnel-texts FROM TO\n"), 2;
  std::string from = arguments[1];
  Tables tables;
  for (auto& name : Files::List(from))
    if (name.ends_with(".txt")) tables.Read(from + "/" + name);
  return tables.AreFine() && tables.Write(arguments[2]) ? 0 : 1;
}
