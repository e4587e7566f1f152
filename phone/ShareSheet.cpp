/*
 * Puts shared texts into the clipboard, writes a shared picture to a file and opens the mail
 * program for a message.
 */
#include "phone/ShareSheet.h"

#include <SDL2/SDL_clipboard.h>
#include <fmt/format.h>

#include <cctype>
#include <filesystem>

#include "base/Files.h"
#include "engine/Device.h"
#include "engine/core/Run.h"

void ShareSheet::Copy(const std::string& text) {
  copied = text;
  SDL_SetClipboardText(text.c_str());
}

std::string ShareSheet::Share(const std::string& text, const std::string& picture) {
  // The text is copied first, so it can be pasted even when the picture can't be written.
  Copy(text);
  if (picture.empty()) return "";
  std::filesystem::path path = folder.empty() ? Of<Device>().DataFolder() : folder;
  path /= "Varnel.png";
  if (!Files::Write(path.string(), picture)) return "";
  return (path.parent_path().filename() / path.filename()).string();
}

bool ShareSheet::Send(const std::string& text) const {
  std::string address = "mailto:?body=";
  // Byte by byte and unsigned, as isalnum must not get a negative number. "a b" becomes "a%20b",
  // and a letter of two bytes in UTF-8 becomes two such codes.
  for (unsigned char letter : text)
    address += std::isalnum(letter) ? std::string(1, char(letter)) : fmt::format("%{:02X}", letter);
  return Of<Device>().OpenAddress(address);
}
