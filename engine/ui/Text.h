#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/Text.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Visual.h"

// The kinds of text, by name, from assets/styles.xml.
class Styles {
 public:
  static void Load(const std::string& file);
  static const TextStyle* Find(std::string_view name);
};

// Finds texts by id. Whoever keeps the languages sets it, and calls Refresh when the language changes.
struct Terms {
  std::function<std::string(const std::string& id)> find;
  // Shows all texts with an id again.
  void Refresh();
};

// <text term="53" style="title"/> or <text text="12"/>: wraps in its object's width and shrinks until it fits
// in its rectangle, so that it never leaves its box. Without a size it stands around its pivot as long as it
// is. `sample` shows only while a designer looks at the template alone.
class Text : public Visual {
 public:
  const std::string& Shown() const { return text; }
  void Set(const std::string& text);
  // The text of an id, with the values in its places "{0}", "{1}". It follows the language.
  void SetTerm(const std::string& id, std::vector<TextValue> values = {});
  const std::string& Term() const { return term; }
  void SetStyle(const std::string& name);
  void SetFontSize(float size);
  float FontSize() const;
  float WantedFontSize() const;  // before it shrank
  // How large it wants to be; not wider than `width` when that is given.
  Vec2 PreferredSize(float width = 0) const;
  int LineCount() const { return Set().lines; }
  // Shows only so many characters: -1 for all.
  void SetTyped(int characters);
  int CharacterCount() const { return Set().characters; }
  bool Fits() const { return Set().fits; }
  std::vector<TextLayout::Gap> Gaps() const;  // from the object's pivot, y up
  bool ReadsLeftwards() const { return TextLayout::ReadsLeftwards(Request({})); }

  TextAlign align = TextAlign::Center, valign = TextAlign::Center;  // upright, Start is the top
  bool wrap = true, shrink = true, markup = false;
  float lineSpacing = 1;

  void Draw(Canvas& canvas, const DrawPlace& view) const override;
  OPTIONAL_FIELDS_BESIDE(Visual, text, term, style, font, align, valign, wrap, shrink, markup, lineSpacing,
                         sample)

 private:
  friend struct Terms;
  void OnCreate() override;
  void Show(const std::string& text);
  TextRequest Request(Vec2 room) const;
  const TextLayout& Set(const TextRequest& request) const;
  const TextLayout& Set() const { return Set(Request(Object().Size())); }
  Vec2 UpperLeft(const TextRequest& request, const TextLayout& set) const;

  std::string text, term, style = "body", sample;
  std::vector<TextValue> values;  // of the term
  float font = 0;                 // instead of the style's size
  int typed = -1;
  // How it was set the last time, since it mostly stays so from frame to frame.
  mutable TextRequest asked;
  mutable std::shared_ptr<const TextLayout> layout;
};

// Gives its object the size of the text on it: <text term="7"><component type="Hug"/></text>
class Hug : public Layout {
 public:
  float widest = 0;
  void Arrange() override;
  OPTIONAL_FIELDS_BESIDE(Layout, widest)
};
