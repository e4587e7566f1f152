/*
 * Keeps the named styles, and turns a text with its settings into a layout that is drawn and
 * measured. Request gathers the settings, the style and the room into one value, and Set makes a
 * layout from it only when that value has changed. Drawing, the font size, the line count and the
 * gaps all go through this pair. Texts with a term also keep their id and values, so that
 * Terms::Refresh can look them up again.
 */
#include "engine/ui/Text.h"

#include <map>
#include <pugixml.hpp>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/core/Run.h"
#include "engine/core/Stage.h"
#include "engine/draw/Canvas.h"
#include "engine/template/Templates.h"

WIDGET("text", Text);
COMPONENT(Hug);

namespace {

constexpr float kSmallest = 0.45f;  // as a part of the style's size

// The transparent comparison lets Find search with a string_view without making a string.
std::map<std::string, TextStyle, std::less<>>& AllStyles() {
  static std::map<std::string, TextStyle, std::less<>> all;
  return all;
}

}  // namespace

void Styles::Load(const std::string& file) {
  pugi::xml_document document;
  if (auto result = document.load_file(file.c_str()); !result)
    return Log::Error("{}: {}", file, result.description());
  for (auto node : document.document_element().children("style")) {
    TextStyle style;
    auto color = [&](const char* name, Color& to) {
      if (auto a = node.attribute(name)) FieldReader::Parse(std::string_view(a.value()), to);
    };
    style.header = node.attribute("header").as_bool();
    style.size = node.attribute("size").as_float(style.size);
    style.outlineWidth = node.attribute("width").as_float();
    style.drop = node.attribute("drop").as_float();
    color("color", style.color);
    color("outline", style.outline);
    color("shadow", style.shadow);
    // A style named twice keeps its last definition.
    AllStyles()[node.attribute("name").value()] = style;
  }
}

const TextStyle* Styles::Find(std::string_view name) {
  auto found = AllStyles().find(name);
  return found == AllStyles().end() ? nullptr : &found->second;
}

void Terms::Refresh() {
  for (auto& text : Of<Stage>().All<Text>(Look::All))
    if (text && !text->term.empty()) text->SetTerm(text->term, text->values);
  Of<Stage>().Changed();
}

void Text::OnCreate() {
  if (!term.empty()) SetTerm(term, values);
  // The sample comes after the term, so it fills in only where that gave no text.
  if (text.empty() && Of<Templates>().showSamples) text = sample;
  if (!Styles::Find(style)) Log::Error("{}: there is no text style {}", Description(), style);
}

void Text::Set(const std::string& to) {
  // Without its term the text is passed over by Terms::Refresh, which would otherwise replace it.
  term.clear();
  Show(to);
}

void Text::Show(const std::string& to) {
  if (text == to) return;
  text = to;
  Changed();
}

void Text::SetTerm(const std::string& id, std::vector<TextValue> with) {
  term = id;
  values = std::move(with);
  auto& terms = Of<Terms>();
  // The id and values are stored even when no finder is set yet, so a later Refresh can still show
  // them.
  if (terms.find) Show(values.empty() ? terms.find(id) : Fill(terms.find(id), values));
}

void Text::SetStyle(const std::string& name) {
  style = name;
  Changed();
}

void Text::SetFontSize(float size) {
  if (font == size) return;
  font = size;
  Changed();
}

float Text::FontSize() const {
  return Set().fontSize;
}

float Text::WantedFontSize() const {
  return Request({}).style.size;
}

void Text::SetTyped(int characters) {
  if (typed == characters) return;
  typed = characters;
  Changed();
}

TextRequest Text::Request(Vec2 room) const {
  static const TextStyle plain;
  auto known = Styles::Find(style);
  // What doesn't wrap stays on one line, for as long as it has room there when it is small.
  TextRequest request{wrap ? text : Replace(text, " ", "\u00A0"), known ? *known : plain};
  if (font > 0) request.style.size = font;
  // The default color stands for none, and leaves the style's own in place.
  if (color != Color{}) request.style.color = color;
  request.width = wrap || shrink ? room.x : 0;
  request.height = room.y;
  // A size of 40 may shrink to 18. 0 turns shrinking off, as does an object without a width.
  request.smallest = shrink && room.x > 0 ? request.style.size * kSmallest : 0;
  request.lineSpacing = lineSpacing;
  request.align = align;
  request.markup = markup;
  request.rightToLeft = Of<Templates>().IsRightToLeft();
  return request;
}

const TextLayout& Text::Set(const TextRequest& request) const {
  // The reference handed out is good only until a different request replaces the layout.
  if (!layout || asked != request) layout = TextLayout::Make(asked = request);
  return *layout;
}

Vec2 Text::PreferredSize(float width) const {
  TextRequest request = Request({width, 0});
  // Measures at full size, and past the kept layout, so that asking doesn't throw away the one
  // used for drawing.
  request.smallest = 0;
  return TextLayout::Make(request)->size;
}

Vec2 Text::UpperLeft(const TextRequest& request, const TextLayout& set) const {
  Rect box = Object().Bounds();
  float room = box.h - set.size.y;
  // Heights count upwards: in a box from -50 to 50, a centered text 60 high leaves 40 free, so its
  // top is at 50 - 20 = 30.
  float top = box.y + box.h - (valign == TextAlign::Start ? 0 : valign == TextAlign::End ? room : room / 2);
  float left = request.width > 0
                   ? box.x
                   : box.x + (box.w - set.size.x) * (box.w > 0 ? 0.5f : Object().Place().pivot.x);
  // Without a height the pivot divides the text itself: 60 high with a pivot of 0.5, it reaches
  // from 30 down to -30.
  if (box.h <= 0) top = set.size.y * (1 - Object().Place().pivot.y);
  return {left, top};
}

void Text::Draw(Canvas& canvas, const DrawPlace& view) const {
  if (text.empty()) return;
  TextRequest request = Request(Object().Size());
  auto& set = Set(request);
  canvas.Text(set, request.style, view.toScreen, UpperLeft(request, set), view.opacity * color.a, typed);
}

std::vector<TextLayout::Gap> Text::Gaps() const {
  TextRequest request = Request(Object().Size());
  Vec2 corner = UpperLeft(request, Set(request));
  auto gaps = TextLayout::Gaps(request);
  // The layout counts down from its upper left corner, the object up from its pivot: with the
  // corner at 30, a gap 45 down lies at -15.
  for (auto& gap : gaps) gap.middle = {corner.x + gap.middle.x, corner.y - gap.middle.y};
  return gaps;
}

void Hug::Arrange() {
  auto text = Get<Text>();
  if (!text) return;
  Vec2 size = text->PreferredSize();
  // The text is measured on one line first, and wrapped only if that is too wide.
  if (widest > 0 && size.x > widest) size = text->PreferredSize(widest);
  // Leaves at least one unit to spare in width: 119.2 becomes 121.
  Object().SetSize({std::ceil(size.x) + 1, size.y});
}
