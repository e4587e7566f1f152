/*
 * Stores bytes in two files, each ending in a mark and the first 16 hex digits of their SHA-256.
 * Write appends the sum and saves the main file before the copy. Read tries them in that order,
 * returns the first that holds and rewrites both when one was missing, damaged, different or
 * without a sum.
 */
#include "base/TwinFile.h"

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Text.h"

namespace {

constexpr std::string_view kMark = "\n#";
constexpr size_t kDigits = 16;

std::string SumOf(std::string_view bytes) {
  return ToHex(Sha256(bytes)).substr(0, kDigits);
}

std::string CopyOf(const std::string& path) {
  return path + ".copy";
}

}  // namespace

std::string TwinFile::WithSum(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size() + kMark.size() + kDigits);  // a server's store is large
  text.append(bytes).append(kMark).append(SumOf(bytes));
  return text;
}

std::optional<std::string> TwinFile::Checked(std::string_view text) {
  // Keeps the subtraction below from wrapping round. The mark is looked for from the end, so the
  // bytes may contain "\n#" themselves.
  if (text.size() < kMark.size() + kDigits) return std::nullopt;
  auto bytes = text.substr(0, text.size() - kMark.size() - kDigits);
  if (text.substr(bytes.size(), kMark.size()) != kMark) return std::nullopt;
  if (text.substr(text.size() - kDigits) != SumOf(bytes)) return std::nullopt;
  return std::string(bytes);
}

std::optional<std::string> TwinFile::Read(const std::string& path,
                                          const std::function<bool(const std::string&)>& isWhole) {
  std::optional<std::string> newest;
  bool needsMending = false, isUnreadable = false;
  for (auto& place : {path, CopyOf(path)}) {
    bool isShut = false;
    auto text = Files::Read(place, &isShut);
    isUnreadable |= isShut;
    auto bytes = text ? Checked(*text) : std::nullopt;
    // Judged before isWhole is asked, so contents accepted without a sum are written anew with
    // one.
    needsMending |= !bytes || (newest && *newest != *bytes);
    if (!bytes && text && isWhole(*text)) bytes = text;
    if (!newest) newest = bytes;
  }
  if (newest) {
    if (needsMending) Write(path, *newest);
    return newest;
  }
  if (isUnreadable) throw Unreadable(path + " is there, but can't be read");
  for (auto& place : {path, CopyOf(path)})
    if (Files::Has(place)) Files::PutAside(place);
  return std::nullopt;
}

bool TwinFile::Write(const std::string& path, std::string_view bytes) {
  std::string text = WithSum(bytes);
  // When the first write fails, && leaves the copy untouched.
  return Files::Write(path, text, true) && Files::Write(CopyOf(path), text, true);
}
