/*
 * Builds and runs two form controls: a field to type into and a choice that opens a list. OnText
 * and OnKey edit a copy of the value in code points, move `place` along, and hand the copy to
 * Change, which stores it, shows it and tells the listeners. Show brings text, hint and caret in
 * line with the state, so whatever changes the value or the caret has to end there. A choice fills
 * its list in SetOptions, and a tapped row ends in Choose.
 */
#include "engine/ui/InputField.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <tuple>

#include "base/Text.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Painter.h"

COMPONENT(InputField);
COMPONENT(DropDown);

namespace {

SceneObject& BuildField(SceneObject& object, FieldReader& reader) {
  object.Add<InputField>();
  Image& face = object.Add<Image>();
  face.SetArt("ui/field");
  face.SetCatchesTaps(true);
  for (const char* name : {"hint", "text"}) {
    Text& text = SceneObject::Make(object, name)->Add<Text>();
    text.SetStyle(std::string_view(name) == "hint" ? "faint" : "body");
    text.align = TextAlign::Start;
    if (const char* font = reader.Attribute("font")) text.SetFontSize(std::strtof(font, nullptr));
    // Stretched to all edges, so the size is what is taken off: 56 of the width leaves 28 on each
    // side, which is also where the caret starts.
    text.Object().SetPlace(
        {{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, {-56, reader.Attribute("tall") ? -44.f : -20.f}});
    if (reader.Attribute("tall")) text.valign = TextAlign::Start;
    if (std::string_view(name) == "hint" && reader.Attribute("hint")) text.SetTerm(reader.Attribute("hint"));
  }
  Shade& caret = SceneObject::Make(object, "caret")->Add<Shade>();
  caret.SetTint(Color::Hex(0x7A4A1E));
  caret.Object().SetPlace({{0, 0.5f}, {0, 0.5f}, {0.5f, 0.5f}, {28, 0}, {4, 50}});
  return object;
}
const TemplateElement field("field", BuildField);

SceneObject& BuildChoice(SceneObject& object, FieldReader&) {
  object.Add<DropDown>();
  Image& face = object.Add<Image>();
  face.SetArt("ui/field");
  face.SetCatchesTaps(true);
  object.Add<Button>();
  Text& label = SceneObject::Make(object, "label")->Add<Text>();
  // Taking off 110 and moving 20 to the left leaves 75 free at the right. The arrow, 50 wide
  // around a point 46 from that edge, reaches to 71.
  label.Object().SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}, {-20, 0}, {-110, -20}});
  Image& arrow = SceneObject::Make(object, "arrow")->Add<Image>();
  arrow.SetArt("icons/down");
  arrow.SetTint(Color::Hex(0x7A4A1E));
  arrow.Object().SetPlace({{1, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {-46, 0}, {50, 50}});
  for (SceneObject* part : {&label.Object(), &arrow.Object()}) {
    part->mirrors = object.mirrors;
    if (Of<Templates>().Turns(*part)) part->MirrorPlace();
  }
  SceneObject& list = *SceneObject::Make(object, "list");
  list.Add<Image>().SetArt("ui/panel");
  Column& column = list.Add<Column>();
  column.fit = true;
  column.gap = 8;
  column.padding = {24, 24, 24, 30};
  list.Add<DrawingOrder>().SetOrder(50);
  // Hangs by its top edge, 6 below the choice. The fitting column gives it its size once it has
  // rows.
  list.SetPlace({{0, 0}, {1, 0}, {0.5f, 1}, {0, -6}, {}});
  list.Hide();
  return object;
}
const TemplateElement choice("choice", BuildChoice);

}  // namespace

// Doesn't fire onChange, unlike typing. The caret goes to the end, unless the value is the same
// already: then it stays.
void InputField::SetValue(const std::string& to) {
  if (value == to) return;
  value = to;
  place = ToCodePoints(value).size();
  Show();
}

std::optional<int> InputField::Number() const {
  int number = 0;
  auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
  // All of the text has to be used up: "12a", an empty value, "+5" and a number too large for an
  // int give none, while "-5" passes.
  if (error != std::errc() || end != value.data() + value.size()) return {};
  return number;
}

void InputField::Change(const std::u32string& to) {
  std::string now = FromCodePoints(to);
  if (now == value) return;
  value = now;
  Show();
  // Comes last, so a listener finds the new value stored and shown.
  onChange(value);
}

char32_t InputField::OnlyDigits(const std::string&, int, char32_t typed) {
  // A digit keeps its distance from its own zero: U+0663 is 3 past U+0660 and becomes '3'.
  // Anything else, a minus sign too, is dropped.
  for (char32_t zero : {U'0', U'\u0660', U'\u06F0', U'\u0966'})
    if (typed >= zero && typed <= zero + 9) return U'0' + (typed - zero);
  return 0;
}

void InputField::OnText(const std::string& typed) {
  std::u32string now = ToCodePoints(value);
  // The caret may lie past the end if the value got shorter by another way.
  place = std::min(place, now.size());
  for (char32_t c : ToCodePoints(typed)) {
    if (c == '\t' || (c == '\n' && !tall)) c = ' ';
    if (c < ' ' && c != '\n') continue;
    // The filter sees the text with the characters taken so far, so a paste is judged one by one.
    // It runs before the limit because its answer is what gets counted.
    if (filter) c = filter(FromCodePoints(now), int(place), c);
    if (!c) continue;
    // Characters from 0x10000 up take two units: with a limit of 16 and 15 used, an emoji is
    // refused. The rest of the paste goes with it, even what would still fit.
    if (limit > 0 && LengthInUnits(FromCodePoints(now)) + (c >= 0x10000 ? 2 : 1) > size_t(limit)) break;
    now.insert(now.begin() + long(place++), c);
  }
  Change(now);
}

void InputField::OnKey(Key key) {
  std::u32string now = ToCodePoints(value);
  place = std::min(place, now.size());
  switch (key) {
    case Key::Erase: {
      size_t end = place;
      // Step moves `place` back to the previous gap, so what lies between it and `end` is one
      // sign.
      Step(false, now.size());
      // An emoji goes as a whole; of a syllable, or of the spaces where a line wraps, what was typed last.
      if (place < end && (CategoryOf(now[place])[0] == 'L' || now[place] == ' ')) place = end - 1;
      now.erase(place, end - place);
      break;
    }
    case Key::Delete: {
      size_t from = place;
      Step(true, now.size());
      // A space goes alone, since Step would pass all the spaces of a wrapped line at once. At the
      // end of the text now[from] is the string's closing zero and the length is 0, so nothing
      // happens.
      now.erase(from, now[from] == ' ' ? 1 : place - from);
      place = from;
      break;
    }
    case Key::Left:
    case Key::Right:
      // In text that reads leftwards the two turn round: Left goes on and Right goes back.
      Step((key == Key::Right) != (text && text->ReadsLeftwards()), now.size());
      break;
    case Key::Home:
      place = 0;
      break;
    case Key::End:
      place = now.size();
      break;
    case Key::Enter:
      if (tall) return OnText("\n");
      // The typing ends before onEnter is told. Returning here is fine, as Enter has changed
      // nothing in `now`.
      Of<Input>().EndTyping();
      return onEnter();
  }
  Change(now);
  // Change returns early when only the caret moved, so this is what shows its new place.
  Show();
}

// A letter isn't lost with its screen: that key only ends the typing, as it puts a phone's keyboard away.
bool InputField::OnBack() {
  if (!tall || value.empty()) return false;
  Of<Input>().SetFocus(nullptr);
  return true;
}

// The caret goes past all that reads as one sign.
void InputField::Step(bool goesOn, size_t length) {
  size_t end = goesOn ? length : 0;
  // The gaps belong to the text as Show last set it, and so to the value before this edit. Without
  // a text each code point is a step.
  auto gaps = text ? text->Gaps() : std::vector<TextLayout::Gap>();
  while (place != end) {
    goesOn ? ++place : --place;
    if (!text || std::ranges::count(gaps, place, &TextLayout::Gap::place) > 0) break;
  }
}

void InputField::OnTap(const Pointer& pointer) {
  if (!usable) return;
  // The first tap just takes the focus; a further one moves the caret.
  if (!HasFocus() || !text) return Focus();  // a room's code has a cell for each digit instead
  Vec2 at = Painter::ToScreen(text->Object()).Inverse() * pointer.position;
  // The nearest gap of the nearest line, and of several in one place the last: what joins stays together.
  auto distance = [&](const TextLayout::Gap& gap) {
    return std::tuple(std::abs(gap.middle.y - at.y), std::abs(gap.middle.x - at.x), -int(gap.place));
  };
  place = std::ranges::min(text->Gaps(), {}, distance).place;
  Show();
}

void InputField::OnBlur() {
  Show();
  onEnd(value);
}

void InputField::OnDisable() {
  if (HasFocus()) Of<Input>().SetFocus(nullptr);
}

void InputField::OnFrame() {
  // Half a second on, half a second off: at 2.0 seconds it shows, at 2.6 it doesn't.
  if (caret && HasFocus()) caret->SetShown(int(Of<Stage>().Time() * 2) % 2 == 0);
}

void InputField::Show() {
  std::string shown = value;
  // One star for each code point, so `place` means the same in the stars as in the value.
  if (secret) shown.assign(ToCodePoints(value).size(), '*');
  if (text) text->Set(shown);
  // On one line the hint stays until something is typed; a tall field drops it as soon as it has
  // the focus.
  if (hint) hint->Object().SetShown(value.empty() && !(tall && HasFocus()));
  if (!caret || !text) return;
  caret->SetShown(HasFocus());
  if (!HasFocus()) return;
  size_t nearest = 0;  // spaces where a line wraps have no gaps
  for (auto& gap : text->Gaps()) {
    // Takes the last gap that isn't past the caret: with gaps at 9 and 14 and the caret at 12, it
    // is drawn at 9.
    if (gap.place < nearest || gap.place > place) continue;
    nearest = gap.place;
    // Gaps count from the middle, the caret from the left edge: in a field 400 wide, a gap at -172
    // puts it at 28.
    caret->SetPosition({Object().Size().x / 2 + gap.middle.x, gap.middle.y});
  }
  caret->SetSize({4, 1.25f * text->FontSize()});
}

void DropDown::OnCreate() {
  // The list opens over whatever it stands on.
  constexpr int kAbove = 50;
  for (auto on = Object().Parent(); on; on = on->Parent())
    if (auto order = on->Get<DrawingOrder>()) {
      // Orders don't add up by themselves, so the nearest one above is added here: 100 gives 150.
      // With none above, the list keeps the 50 from BuildChoice.
      if (auto own = list ? list->Get<DrawingOrder>() : nullptr) own->SetOrder(order->Order() + kAbove);
      break;
    }
  if (auto button = Get<Button>()) button->onClick += Handler(this, &DropDown::Toggle);
}

void DropDown::Toggle() {
  list->SetShown(!list->IsShown());
}

void DropDown::SetOptions(std::vector<Option> to) {
  // The chosen index and the label stay as they are; only Choose changes them.
  options = std::move(to);
  for (auto& child : list->Children()) child->DestroyNow();
  for (size_t i = 0; i < options.size(); ++i) {
    SceneObject& row = *SceneObject::Make(*list, "option" + std::to_string(i));
    // The list adds 24 at each side: in a choice 400 wide, rows are 340 and the list is 388.
    row.SetSize({Object().Size().x - 60, 88});
    Image& face = row.Add<Image>();
    face.SetArt("ui/tile-cream");
    face.SetCatchesTaps(true);
    Text& words = SceneObject::Make(row, "text")->Add<Text>();
    words.Set(options[i].text);
    words.Object().SetSize(row.Size() - Vec2{options[i].art.empty() ? 30.f : 110.f, 10});
    if (!options[i].art.empty()) {
      Image& art = SceneObject::Make(row, "art")->Add<Image>();
      art.SetArt(options[i].art);
      art.Object().SetSize({60, 60});
      art.Object().SetPosition({-row.Size().x / 2 + 50, 0});
    }
    row.Add<Button>().onClick += HandlerOf<>(this, [this, i] { Choose(int(i)); });
  }
}

void DropDown::Choose(int option) {
  // Closes the list even for an option that doesn't exist; beyond that, such a call changes
  // nothing.
  list->Hide();
  if (option < 0 || option >= int(options.size())) return;
  if (label) label->Set(options[size_t(option)].text);
  // The new index is stored before listeners run, so Chosen() already answers it. Choosing the
  // same one again tells nobody.
  if (std::exchange(chosen, option) != option) onChange(option);
}
