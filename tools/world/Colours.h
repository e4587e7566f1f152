#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

// A mistake in the world's texts. It ends the program with the place and the reason.
[[noreturn]] void Fail(const std::string& where, const std::string& why);

// A colour is a name with three tones. "red" runs from light at the top to full at the bottom; "red+" is
// light, "red=" full and "red-" dark.
struct Tones {
  std::string light, full, dark;
};

// Tints a whole drawing by mixing one colour into all others.
enum class Look { Plain, Soot, Plan, Locked };

class Colours {
 public:
  explicit Colours(const std::string& file);
  bool Has(std::string_view name) const { return tones.contains(name); }
  const std::map<std::string, Tones, std::less<>>& All() const { return tones; }

  // What SVG calls it; a run refers to a gradient by a name that `Gradient` knows.
  std::string Paint(const std::string& name, char tone, Look look) const;
  std::string Ink(Look look) const;
  // The definition of a gradient that a drawing refers to.
  std::string Gradient(const std::string& id) const;

 private:
  Tones Seen(const std::string& name, Look look) const;
  std::map<std::string, Tones, std::less<>> tones;
};

// "red" or any tone of it in one tone.
std::string Light(std::string_view colour);
std::string Full(std::string_view colour);
std::string Dark(std::string_view colour);
std::string_view WithoutTone(std::string_view colour);
