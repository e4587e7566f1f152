#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Json.h"

// How payloads travel between game and server: enciphered with a key and an IV drawn from two lists that both
// ends hold, whose places stand as two digits before the Base64 text.
class EncryptionDecryptionManager {
 public:
  EncryptionDecryptionManager() = default;
  EncryptionDecryptionManager(std::vector<std::string> keys, std::vector<std::string> ivs)
      : keysArr(std::move(keys)), ivsArr(std::move(ivs)) {}

  std::string EncryptStr(std::string_view text) const;
  // Without digits the first key and IV are meant, as the configuration server does it.
  std::string EncryptWithoutIndex(std::string_view text) const;
  // The input as it came, with a warning, when it can't be deciphered.
  std::string DecryptStr(std::string_view text, bool hasIndex = true) const;

  // {"data": token}, the form of a body or event argument.
  Json Envelope(std::string_view text) const { return Json::MakeObject({{"data", EncryptStr(text)}}); }

 private:
  std::string Cipher(std::string_view text, size_t key, size_t iv) const;
  std::vector<std::string> keysArr, ivsArr;
};

// Puts a deciphered text into JSON: as it is when it is JSON itself, as a text otherwise, null when there is
// none.
std::string AsJsonValue(const std::string& text);
