/*
 * Reads the colours with their three tones and answers how SVG should name them. Paint and
 * Gradient belong together: Paint refers to a gradient by an id made of colour and look, and
 * Gradient takes that id apart again to write its definition. Both get their tones from Seen,
 * which mixes in the tint of the look.
 */
#include "tools/world/Colours.h"

#include <fmt/format.h>

#include <array>
#include <cmath>
#include <stdexcept>

#include "tools/world/Lines.h"

namespace {

constexpr const char* kInk = "#2A1A57";

struct Tint {
  const char *name, *colour;
  double part;
  const char* ink;
};
// Look is the index into this table, so both need the same order. The name becomes the end of a
// gradient's id.
constexpr std::array<Tint, 4> kTints = {Tint{"", "", 0, kInk}, Tint{"soot", "#4E4668", .42, kInk},
                                        Tint{"plan", "#CFEAFF", .80, "#4E97DB"},
                                        Tint{"locked", "#8A83B8", .74, "#5E5790"}};

// Each pair of hex digits is mixed alone and rounded. "#FF8A78" with .42 of "#4E4668" has a red of
// 255 * .58 + 78 * .42 = 180.66, so B5, and becomes "#B56D71".
std::string Mix(const std::string& a, const std::string& b, double part) {
  std::string mixed = "#";
  for (size_t i = 1; i < 7; i += 2) {
    auto channel = [i](const std::string& c) { return double(std::stoi(c.substr(i, 2), nullptr, 16)); };
    mixed += fmt::format("{:02X}", std::lrint(channel(a) * (1 - part) + channel(b) * part));
  }
  return mixed;
}

}  // namespace

void Fail(const std::string& where, const std::string& why) {
  throw std::runtime_error(where + ": " + why);
}

Colours::Colours(const std::string& file) {
  for (auto& line : ReadLines(file)) {
    auto words = Words(line.text);
    if (words.size() != 4) Fail(line.where, "a colour needs a name and its light, full and dark tone");
    for (size_t i = 1; i < 4; ++i)
      if (words[i].size() != 7 || words[i][0] != '#') Fail(line.where, words[i] + " is no tone like #FF8A78");
    tones[words[0]] = {words[1], words[2], words[3]};
  }
}

Tones Colours::Seen(const std::string& name, Look look) const {
  auto found = tones.find(name);
  if (found == tones.end()) throw std::invalid_argument("there is no colour called '" + name + "'");
  if (look == Look::Plain) return found->second;
  auto& [light, full, dark] = found->second;
  auto& tint = kTints[size_t(look)];
  return {Mix(light, tint.colour, tint.part), Mix(full, tint.colour, tint.part),
          Mix(dark, tint.colour, tint.part)};
}

std::string Colours::Paint(const std::string& name, char tone, Look look) const {
  Tones seen = Seen(name, look);
  // A tone of 0 asks for the gradient; any sign other than + and = gives the dark tone.
  if (tone) return tone == '+' ? seen.light : tone == '=' ? seen.full : seen.dark;
  return fmt::format("url(#{}{}{})", name, look == Look::Plain ? "" : "_", kTints[size_t(look)].name);
}

std::string Colours::Ink(Look look) const {
  return kTints[size_t(look)].ink;
}

std::string Colours::Gradient(const std::string& id) const {
  // The id is split at its first underscore, so a colour's name must not contain one: "red_soot"
  // is red in the look Soot. Without an underscore the whole id is the name, and an unknown ending
  // counts as Plain.
  size_t at = id.find('_');
  Look look = Look::Plain;
  for (size_t i = 1; i < kTints.size() && at != id.npos; ++i)
    if (id.substr(at + 1) == kTints[i].name) look = Look(i);
  Tones seen = Seen(id.substr(0, at), look);
  return fmt::format(
      R"(<linearGradient id="{}" x1="0" y1="0" x2="0" y2="1"><stop offset="0" stop-color="{}"/>)"
      R"(<stop offset="1" stop-color="{}"/></linearGradient>)",
      id, seen.light, seen.full);
}

std::string_view WithoutTone(std::string_view colour) {
  // If nothing but signs is left, npos + 1 wraps to 0 and the result is empty. It is a view into
  // the caller's text and must not outlive it.
  return colour.substr(0, colour.find_last_not_of("+=-") + 1);
}
std::string Light(std::string_view colour) {
  return std::string(WithoutTone(colour)) + "+";
}
std::string Full(std::string_view colour) {
  return std::string(WithoutTone(colour)) + "=";
}
std::string Dark(std::string_view colour) {
  return std::string(WithoutTone(colour)) + "-";
}
