/*
 * Writes analytics events and crashes as lines of JSON into two files in the data folder. LogEvent
 * and LogCrash both end in Write, which drops the report until Start has found the folder usable,
 * moves an overlong file aside, tells the listeners and appends the line. Text values of
 * parameters and crash texts go through WithoutSecrets first, which cuts them into words and puts
 * "..." for each word that IsSecret picks out.
 */
#include "phone/AnalyticsService.h"

#include <algorithm>
#include <cctype>
#include <filesystem>
#include <fstream>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/core/Stage.h"

namespace {

constexpr const char* kEvents = "analytics.jsonl";
constexpr const char* kCrashes = "crashes.jsonl";
// In bytes, and looked at before a line is added, so a file may pass it by its last line.
constexpr size_t kLongestFile = 1'000'000;
constexpr size_t kLongestText = 2'000;

// Words with so many letters and digits in a row name no thing of the game.
constexpr int kShortestToken = 20;

bool BelongsToWord(char c) {
  return std::isalnum(static_cast<unsigned char>(c)) ||
         std::string_view("@._-+/=%").find(c) != std::string::npos;
}

bool IsSecret(std::string_view word) {
  if (size_t at = word.find('@'); at != std::string::npos && at > 0 && at + 1 < word.size()) return true;
  int letters = 0, digits = 0;
  for (char c : word) {
    if (std::isdigit(static_cast<unsigned char>(c)))
      ++digits;
    else if (std::isalpha(static_cast<unsigned char>(c)))
      ++letters;
    else
      letters = digits = 0;
    // The run must hold a letter and at least two digits: twenty letters with one digit pass, and
    // so does a long plain number. Counting goes on after the twentieth character, so a second
    // digit at the 25th still gives the word away.
    if (letters + digits >= kShortestToken && letters > 0 && digits > 1) return true;
  }
  return false;
}

}  // namespace

void AnalyticsService::Start(HandlerOf<bool> done) {
  Of<Stage>().AfterFrame([this, done] {
    isReady = Files::MakeFolder(Of<Device>().DataFolder());
    done(isReady);
  });
}

void AnalyticsService::LogEvent(const std::string& name, const std::vector<Parameter>& parameters) {
  Json told = Json::MakeObject();
  for (auto& parameter : parameters)
    told.Set(parameter.name,
             parameter.value.IsText() ? WithoutSecrets(parameter.value.Text()) : parameter.value);
  Write(kEvents, Json::MakeObject({{"event", name}, {"parameters", told}}));
}

void AnalyticsService::LogCrash(const std::string& what) {
  Write(kCrashes, Json::MakeObject({{"error", WithoutSecrets(what)}}));
}

void AnalyticsService::Write(const char* file, Json report) {
  // Reports that come too early are lost rather than queued, and listeners don't hear of them
  // either.
  if (!isReady) return;
  std::string path = Of<Device>().DataFolder() + "/" + file;
  std::error_code none;
  // For a file that doesn't exist yet the size comes back as the largest number there is, so the
  // error has to be asked first. Renaming replaces an older ".before", which leaves one
  // predecessor at most.
  if (auto size = std::filesystem::file_size(path, none); !none && size > kLongestFile)
    std::filesystem::rename(path, path + ".before", none);
  // Before the time is set: listeners get the report without it, only the line in the file has it.
  onReport(report.Dump());
  report.Set("time", ToIso(TheLoop().UtcMilliseconds()));
  if (!(std::ofstream(path, std::ios::app) << report.Dump() << '\n'))
    Log::Warning("{} can't be written", path);
}

std::string AnalyticsService::WithoutSecrets(std::string_view text) {
  std::string told;
  // The length is checked between words, so no word is cut in half and the result may run somewhat
  // over the limit.
  for (size_t i = 0; i < text.size() && told.size() < kLongestText;) {
    // At a separator the word is empty and the separator is copied below, so each round moves on
    // by at least one character.
    auto end = std::find_if_not(text.begin() + long(i), text.end(), BelongsToWord);
    std::string_view word = text.substr(i, size_t(end - text.begin()) - i);
    told += IsSecret(word) ? "..." : word;
    i += word.size();
    if (i < text.size()) told += text[i++];
  }
  return told;
}
