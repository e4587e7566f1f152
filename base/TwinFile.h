#pragma once

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

// What may not be lost to one bad byte lies in two copies, each with its checksum. The second is only touched
// once the first is on the disk, so at any moment one of them holds.
namespace TwinFile {

// There are copies, but the system can't read them now. Nobody should begin anew in their place.
struct Unreadable : std::runtime_error {
  using runtime_error::runtime_error;
};

// The newest copy that holds; the other is mended. When neither does they are put aside, and there is none.
// `isWhole` judges contents that were written without a checksum.
std::optional<std::string> Read(const std::string& path,
                                const std::function<bool(const std::string&)>& isWhole);
bool Write(const std::string& path, std::string_view bytes);

// A text with its checksum behind it, and back: none when a byte has changed.
std::string WithSum(std::string_view bytes);
std::optional<std::string> Checked(std::string_view text);

}  // namespace TwinFile
