#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Operation.h"
#include "engine/input/Input.h"
#include "engine/ui/Text.h"

// <field hint="53" limit="16"/>: a line to type into. <field tall="yes"/> holds several, from the top down.
class InputField : public Component, public TapHandler, public KeyHandler {
 public:
  const std::string& Value() const { return value; }
  void SetValue(const std::string& value);
  std::optional<int> Number() const;  // none when it isn't a whole number
  Event<std::string> onChange;
  Event<std::string> onEnd;  // enter, or the focus went elsewhere
  Event<> onEnter;           // after onEnd
  // Answers the character to take instead, or 0 for none.
  std::function<char32_t(const std::string& value, int place, char32_t typed)> filter;
  // A filter for numbers. Arabic, Urdu and Hindi keyboards have digits of their own: they become 0 to 9.
  static char32_t OnlyDigits(const std::string& value, int place, char32_t typed);
  void Focus() { Of<Input>().SetFocus(this); }
  bool HasFocus() const { return Of<Input>().Focus() == this; }
  int limit = 0;  // in 16-bit units, 0 for none
  bool usable = true, secret = false, tall = false;
  Ref<::Text> text, hint;
  Ref<SceneObject> caret;
  OPTIONAL_FIELDS(value, limit, usable, secret, tall, text, hint, caret)

 private:
  void OnCreate() override { Show(); }
  void OnDisable() override;
  void OnFrame() override;
  void OnTap(const Pointer&) override;
  void OnText(const std::string& typed) override;
  void OnKey(Key key) override;
  bool OnBack() override;
  void OnFocus() override { Show(); }
  void OnBlur() override;
  void Change(const std::u32string& to);
  void Step(bool goesOn, size_t length);
  void Show();

  std::string value;
  size_t place = 0;  // of the caret, in characters
};

// <choice>: shows the chosen option and, when tapped, all of them below it.
class DropDown : public Component {
 public:
  struct Option {
    std::string text, art;
  };
  void SetOptions(std::vector<Option> options);
  int Chosen() const { return chosen; }
  void Choose(int option);
  Event<int> onChange;
  Ref<SceneObject> list;
  Ref<::Text> label;
  OPTIONAL_FIELDS(list, label)

 private:
  void OnCreate() override;
  void Toggle();
  std::vector<Option> options;
  int chosen = -1;
};
