#include "base/EncryptionDecryptionManager.h"

#include <random>
#include <stdexcept>

#include "base/Cipher.h"
#include "base/Log.h"
#include "base/Text.h"

namespace {

constexpr size_t kBlock = 16;

std::string_view WithoutSpaces(std::string_view text) {
  size_t first = text.find_first_not_of(' ');
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

size_t Draw(size_t count) {
  static std::random_device device;
  return std::uniform_int_distribution<size_t>(0, count - 1)(device);
}

}  // namespace

std::string EncryptionDecryptionManager::Cipher(std::string_view text, size_t key, size_t iv) const {
  std::string padded(WithoutSpaces(text));
  padded.append(kBlock - LengthInUnits(padded) % kBlock, ' ');
  auto bytes =
      key < keysArr.size() && iv < ivsArr.size() ? Encipher(padded, keysArr[key], ivsArr[iv]) : std::nullopt;
  if (!bytes) throw std::logic_error("the payload cipher has no usable keys");
  return ToBase64(*bytes);
}

std::string EncryptionDecryptionManager::EncryptStr(std::string_view text) const {
  if (keysArr.empty() || ivsArr.empty()) throw std::logic_error("the payload cipher has no usable keys");
  size_t key = Draw(keysArr.size()), iv = Draw(ivsArr.size());
  return std::to_string(key) + std::to_string(iv) + Cipher(text, key, iv);
}

std::string EncryptionDecryptionManager::EncryptWithoutIndex(std::string_view text) const {
  return Cipher(text, 0, 0);
}

std::string EncryptionDecryptionManager::DecryptStr(std::string_view text, bool hasIndex) const {
  std::string_view token = WithoutSpaces(text);
  size_t key = 0, iv = 0;
  if (hasIndex && token.size() >= 2) {
    key = size_t(token[0] - '0');
    iv = size_t(token[1] - '0');
    token.remove_prefix(2);
  }
  auto plain = key < keysArr.size() && iv < ivsArr.size()
                   ? Decipher(FromBase64(token), keysArr[key], ivsArr[iv])
                   : std::nullopt;
  if (plain) return *plain;
  Log::Warning("Couldn't Decrypt as Encrypted Data is not in Correct Format : {} characters", text.size());
  return std::string(text);
}

std::string AsJsonValue(const std::string& text) {
  if (Trim(text).empty()) return "null";
  return Json::Parse(text) ? text : Json(text).Dump();
}
