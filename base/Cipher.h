#pragma once

#include <optional>
#include <string>
#include <string_view>

// AES in CBC mode with PKCS7 padding. The key has 16, 24 or 32 bytes, the IV 16. None when they don't, or
// when the text was enciphered with others.
std::optional<std::string> Encipher(std::string_view text, std::string_view key, std::string_view iv);
std::optional<std::string> Decipher(std::string_view bytes, std::string_view key, std::string_view iv);

// The same with a check that nobody changed a byte (AES in GCM mode, its IV in front), for what is kept on
// the device.
std::optional<std::string> Seal(std::string_view text, std::string_view key);
std::optional<std::string> Unseal(std::string_view bytes, std::string_view key);

std::string Sha256(std::string_view bytes);  // 32 bytes
std::string RandomBytes(size_t count);
// A text of lower-case hexadecimal digits that nobody can guess.
std::string RandomId(size_t digits);
