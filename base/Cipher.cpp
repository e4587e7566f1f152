/*
 * Wraps OpenSSL's ciphers, hash and random bytes. Encipher and Decipher use CBC with the caller's
 * IV, while Seal and Unseal use GCM with an IV of their own; all four check sizes and then go
 * through Run. Failures there give none, but RandomBytes throws, and so Seal can throw too.
 */
#include "base/Cipher.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <memory>
#include <stdexcept>

#include "base/Text.h"

namespace {

constexpr int kIv = 16, kSealIv = 12, kTag = 16;

using Context = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
// Owned by a unique_ptr, so that each early return in Run frees it.
Context MakeContext() {
  return {EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free};
}

const unsigned char* Bytes(std::string_view text) {
  return reinterpret_cast<const unsigned char*>(text.data());
}

// Null for other key lengths, which the callers must refuse before Run.
const EVP_CIPHER* CbcFor(std::string_view key) {
  return key.size() == 16   ? EVP_aes_128_cbc()
         : key.size() == 24 ? EVP_aes_192_cbc()
         : key.size() == 32 ? EVP_aes_256_cbc()
                            : nullptr;
}

// Runs the whole text through; the tag belongs to GCM alone.
std::optional<std::string> Run(const EVP_CIPHER* cipher, bool encipher, std::string_view text,
                               std::string_view key, std::string_view iv, std::string* tag) {
  Context c = MakeContext();
  // Padding adds 1 to 16 bytes, so 16 bytes of text become 32; the spare room covers that.
  std::string out(text.size() + 32, '\0');
  auto to = reinterpret_cast<unsigned char*>(out.data());
  int first = 0, last = 0;
  if (!EVP_CipherInit_ex(c.get(), cipher, nullptr, Bytes(key), Bytes(iv), encipher)) return std::nullopt;
  if (!EVP_CipherUpdate(c.get(), to, &first, Bytes(text), int(text.size()))) return std::nullopt;
  // When deciphering, GCM needs the expected tag before the final step, which compares it.
  if (tag && !encipher && !EVP_CIPHER_CTX_ctrl(c.get(), EVP_CTRL_GCM_SET_TAG, kTag, tag->data()))
    return std::nullopt;
  // Fails on wrong padding in CBC mode and on a tag that doesn't match in GCM mode; what was
  // deciphered so far is dropped.
  if (EVP_CipherFinal_ex(c.get(), to + first, &last) <= 0) return std::nullopt;
  if (tag && encipher && !EVP_CIPHER_CTX_ctrl(c.get(), EVP_CTRL_GCM_GET_TAG, kTag, tag->data()))
    return std::nullopt;
  out.resize(size_t(first + last));
  return out;
}

}  // namespace

std::optional<std::string> Encipher(std::string_view text, std::string_view key, std::string_view iv) {
  if (!CbcFor(key) || iv.size() != kIv) return std::nullopt;
  return Run(CbcFor(key), true, text, key, iv, nullptr);
}

std::optional<std::string> Decipher(std::string_view bytes, std::string_view key, std::string_view iv) {
  // Padding makes even an empty text 16 bytes long, so valid input is never empty and always whole
  // blocks.
  if (!CbcFor(key) || iv.size() != kIv || bytes.empty() || bytes.size() % 16) return std::nullopt;
  return Run(CbcFor(key), false, bytes, key, iv, nullptr);
}

std::optional<std::string> Seal(std::string_view text, std::string_view key) {
  if (key.size() != 32) return std::nullopt;
  // A new IV for each call, since GCM must not use one twice with the same key.
  std::string iv = RandomBytes(kSealIv), tag(kTag, '\0');
  auto sealed = Run(EVP_aes_256_gcm(), true, text, key, iv, &tag);
  if (!sealed) return std::nullopt;
  // GCM adds no padding: 5 bytes of text give 12 + 16 + 5 = 33. Unseal cuts at the same places.
  return iv + tag + *sealed;
}

std::optional<std::string> Unseal(std::string_view bytes, std::string_view key) {
  if (key.size() != 32 || bytes.size() < kSealIv + kTag) return std::nullopt;
  std::string tag(bytes.substr(kSealIv, kTag));
  return Run(EVP_aes_256_gcm(), false, bytes.substr(kSealIv + kTag), key, bytes.substr(0, kSealIv), &tag);
}

std::string Sha256(std::string_view bytes) {
  std::string hash(32, '\0');
  EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(hash.data()), nullptr, EVP_sha256(),
             nullptr);
  return hash;
}

std::string RandomBytes(size_t count) {
  std::string bytes(count, '\0');
  if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(count)) != 1)
    throw std::runtime_error("the system gives no random bytes");
  return bytes;
}

std::string RandomId(size_t digits) {
  // Two digits come from a byte, rounded up: 7 digits take 4 bytes, and the eighth digit is cut
  // off.
  return ToHex(RandomBytes((digits + 1) / 2)).substr(0, digits);
}
