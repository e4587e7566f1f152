/*
 * Builds the elements for buttons, switches, bars and sliders out of images, labels and tap areas,
 * and gives their components their behaviour. The builders lay out the parts; Toggle and Slider
 * then keep them in step with their state, where a change is stored first, shown by Show and told
 * through onChange last. Taps on buttons and toggles also call the shared hook in Buttons. Places
 * that depend on the reading direction are turned with the help of Templates.
 */
#include "engine/ui/Button.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "engine/ui/Painter.h"

COMPONENT(Button);
COMPONENT(Toggle);
COMPONENT(ToggleGroup);
COMPONENT(Slider);

namespace {

constexpr float kPressed = 0.93f;

// The attribute, or what stands for it.
std::string Said(const FieldReader& reader, const char* name, const char* otherwise = "") {
  const char* value = reader.Attribute(name);
  return value ? value : otherwise;
}

Image& AddImage(SceneObject& to, const char* name, const std::string& art) {
  Image& image = SceneObject::Make(to, name)->Add<Image>();
  image.Object().mirrors = to.mirrors;
  image.SetArt(art);
  image.TakeNativeSize();
  return image;
}

// Turns distances from the parent's four sides into a shift of the middle and a difference in
// size. Left 82 and right 28 give x 27 and width -110; y counts upwards.
void Stretch(SceneObject& object, float left, float top, float right, float bottom) {
  object.SetPlace({{0, 0},
                   {1, 1},
                   {0.5f, 0.5f},
                   {(left - right) / 2, (bottom - top) / 2},
                   {-left - right, -top - bottom}});
}

// Keeps a button's icon close before its words, both in the middle. In a column of buttons the icons stay in
// line.
class Caption : public Layout {
 public:
  Ref<SceneObject> icon;
  Ref<Text> label;

  void Arrange() override {
    // Leaves the places that BuildButton gave, where the icon has a fixed distance from the edge
    // and so lines up with its neighbours.
    if (!icon->IsShown() || IsOneOfMany()) return;
    constexpr float kEdge = 0.18f, kIcon = 0.56f, kGap = 0.08f;  // parts of the height
    Vec2 size = Object().Size();
    // For a button of 400 by 100 with words 120 wide: before is 64, room 290, width 122 and start
    // 107. The icon's middle lies at 135 and the label's at 232, which leaves 107 free on both
    // sides. Longer words are cut down to room.
    float before = (kIcon + kGap) * size.y;
    float room = size.x - before - kEdge * size.y - 28;
    float width = std::min(std::ceil(label->PreferredSize().x) + 2, room);
    float start = std::max(kEdge * size.y, (size.x - before - width) / 2);
    PutAt(*icon, start + kIcon * size.y / 2);
    label->Object().SetSize({width, label->Object().Size().y});
    PutAt(label->Object(), start + before + width / 2);
  }

 private:
  bool IsOneOfMany() const {
    auto around = Object().Parent();
    if (!around || !around->Get<Column>()) return false;
    auto isCaptioned = [](auto& one) { return one->IsShown() && one->template Get<Caption>(); };
    // The count includes this button itself, hence more than one.
    return std::ranges::count_if(around->Children(), isCaptioned) > 1;
  }
  // Its middle, counted from the edge where reading begins.
  void PutAt(SceneObject& part, float along) {
    Rect own = Object().Bounds();
    float x = Of<Templates>().IsRightToLeft() ? own.x + own.w - along : own.x + along;
    part.SetLocalPosition({x, part.LocalPosition().y});
  }
};

// <button mood="go" term="77" icon="icons/play"/>: moods are go, calm, gift, stop, plain and violet. An
// `icon` alone fills it, beside a text it stands before it. Without `mood` there is no face of its own.
SceneObject& BuildButton(SceneObject& object, FieldReader& reader) {
  object.Add<Button>();
  std::string mood = Said(reader, "mood"),
              art = Said(reader, "face", mood.empty() ? "" : ("ui/button-" + mood).c_str());
  std::string icon = Said(reader, "icon"), term = Said(reader, "term"), words = Said(reader, "text");
  if (art.empty()) {
    object.Add<TapArea>();
  } else {
    Image& face = object.Add<Image>();
    face.SetArt(art);
    face.SetCatchesTaps(true);
  }
  bool worded = !term.empty() || !words.empty();
  // Without a height of its own the button is laid out as if it were 130 high; the icon and the
  // label's insets are measured by it.
  float height = object.Place().size.y > 0 ? object.Place().size.y : 130;
  if (!icon.empty()) {
    Image& image = AddImage(object, "icon", icon);
    image.keep = true;
    float size = height * (worded ? 0.56f : 0.62f);
    Placement place;
    place.size = {size, size};
    place.position = {0, height * 0.045f};
    if (worded) {
      place.anchorMin = place.anchorMax = {0, 0.5f};
      place.position.x = height * 0.22f + size / 2;
    }
    // Beside words the icon follows the reading direction even if the button itself doesn't
    // mirror. What is built while right-to-left is already on has to be turned by hand below.
    image.Object().mirrors = worded || object.mirrors;
    image.Object().SetPlace(place);
    if (worded && Of<Templates>().IsRightToLeft()) image.Object().MirrorPlace();
  }
  if (worded) {
    Text& label = SceneObject::Make(object, "label")->Add<Text>();
    label.SetStyle(Said(reader, "style", "button"));
    label.wrap = false;
    label.Set(words);
    if (!term.empty()) label.SetTerm(term);
    if (const char* font = reader.Attribute("font")) label.SetFontSize(std::strtof(font, nullptr));
    Stretch(label.Object(), icon.empty() ? 28 : height * 0.82f, height * 0.08f, 28, height * 0.17f);
    label.Object().mirrors = true;
    if (Of<Templates>().IsRightToLeft()) label.Object().MirrorPlace();
    if (auto image = object.Find("icon")) {
      Caption& caption = object.Add<Caption>();
      caption.icon = image;
      caption.label = &label;
    }
  }
  return object;
}
const TemplateElement button("button", BuildButton);

// <toggle/>: the switch of a setting. <check/>: a box with a tick. <radio/>: one of a group.
SceneObject& BuildSwitch(SceneObject& object, FieldReader&) {
  object.Add<Toggle>();
  object.Add<TapArea>();
  AddImage(object, "off", "ui/toggle-off");
  AddImage(object, "on", "ui/toggle-on");
  AddImage(object, "knob", "ui/knob");
  if (object.Size() == Vec2{}) object.SetSize({150, 76});
  return object;
}
const TemplateElement toggle("toggle", BuildSwitch);

// There is no knob, so Toggle::Show only swaps the two pictures.
SceneObject& BuildCheck(SceneObject& object, const char* kind) {
  object.Add<Toggle>();
  object.Add<TapArea>();
  AddImage(object, "off", std::string("ui/") + kind + "-off");
  AddImage(object, "on", std::string("ui/") + kind + "-on");
  if (object.Size() == Vec2{}) object.SetSize({88, 88});
  return object;
}
const TemplateElement check("check", [](SceneObject& o, FieldReader&) -> SceneObject& {
  return BuildCheck(o, "check");
});
const TemplateElement radio("radio", [](SceneObject& o, FieldReader&) -> SceneObject& {
  return BuildCheck(o, "radio");
});

// <bar look="gold" value="0.5"/>: how far something has come. Its filling is an image called "bar", or as
// `filling` says.
SceneObject& BuildBar(SceneObject& object, FieldReader& reader) {
  object.Add<Image>().SetArt("ui/bar");
  Image& bar =
      AddImage(object, Said(reader, "filling", "bar").c_str(), "ui/bar-" + Said(reader, "look", "gold"));
  bar.fill = FillKind::FromLeft;
  // Full when no value is given; one that can't be read as a number gives 0.
  bar.SetFill(std::strtof(Said(reader, "value", "1").c_str(), nullptr));
  Stretch(bar.Object(), 6, 6, 6, 6);
  return object;
}
const TemplateElement bar("bar", BuildBar);

SceneObject& BuildSlider(SceneObject& object, FieldReader& reader) {
  object.Add<Slider>();
  BuildBar(object, reader).Add<TapArea>();
  AddImage(object, "knob", "ui/knob");
  return object;
}
const TemplateElement slider("slider", BuildSlider);

}  // namespace

void Button::OnCreate() {
  rest = Object().Scale();
  // One that was made unusable before its first showing has kept its art already.
  if (auto face = Get<Image>(); face && art.empty()) art = face->Art();
  // SetUsable does nothing when the state is the same, so the flag is turned back first to make it
  // change the face.
  if (!usable) {
    usable = true;
    SetUsable(false);
  }
}

void Button::SetUsable(bool to) {
  if (usable == to) return;
  usable = to;
  auto face = Get<Image>();
  if (!face) face = Object().GetBelow<Image>();  // it may be smaller than what reacts
  if (!face) return;
  // Remembered before the face changes, so that it can be put back later.
  if (art.empty()) art = face->Art();
  if (art.starts_with("ui/button-"))
    face->SetArt(usable ? art : "ui/button-plain");
  else
    face->SetTint(usable ? Color{} : Color{0.6f, 0.6f, 0.65f, 1});
}

void Button::OnPress(const Pointer&) {
  if (!usable || pressed) return;
  pressed = true;
  ScaleTo(Object(), rest * kPressed, 0.05);
}

void Button::OnRelease(const Pointer&) {
  // Doesn't ask for `usable`: a button that was made unusable while held still springs back.
  if (!std::exchange(pressed, false)) return;
  ScaleTo(Object(), rest, 0.15).With(Ease::OutBack);
}

void Button::OnDisable() {
  // Hidden while held, it takes its full size at once; otherwise it would be small when it shows
  // again.
  if (!std::exchange(pressed, false)) return;
  Of<Tweens>().Kill(Object());
  Object().SetScale(rest);
}

void Button::Click() {
  if (!usable || !IsActive()) return;
  auto& buttons = Of<Buttons>();
  if (click != "no" && buttons.clicked) buttons.clicked();
  onClick();
}

void Toggle::OnCreate() {
  if (!group) group = Object().GetAbove<ToggleGroup>();
  if (group) group->toggles.push_back(this);
  Show(false);
}

void Toggle::OnTap(const Pointer&) {
  if (!usable) return;
  // In a group the chosen one can't be tapped off unless allOff permits it. SetOn doesn't ask for
  // this.
  if (isOn && group && !group->allOff) return;
  auto& buttons = Of<Buttons>();
  if (buttons.clicked) buttons.clicked();
  SetOn(!isOn);
}

// The loop runs over a copy of the group's list, as a listener may change it. The others are
// switched off directly, and `isOn` is set after that, so their listeners still see this one off.
void Toggle::SetOn(bool to) {
  if (isOn == to) return;
  // The one that was chosen hears of its end first.
  if (to && group)
    for (auto& other : std::vector(group->toggles))
      if (other && other != this && other->isOn) {
        other->isOn = false;
        other->Show(true);
        other->onChange(false);
      }
  isOn = to;
  Show(true);
  onChange(isOn);
}

// Tells nobody and leaves the others of the group as they are.
void Toggle::SetOnSilently(bool to) {
  isOn = to;
  Show(false);
}

void Toggle::Show(bool moving) {
  if (on) on->SetShown(isOn);
  if (off) off->SetShown(!isOn);
  if (!knob) return;
  // On is at the right, or at the left when mirrored. A width of 150 and a knob of 60 put it 45
  // from the middle.
  bool right = isOn != Of<Templates>().Turns(Object());
  float side = (Object().Size().x - knob->Size().x) / 2 * (right ? 1 : -1);
  if (moving && IsActive())
    MoveTo(*knob, {side, 0}, 0.15);
  else
    knob->SetPosition({side, 0});
}

void Slider::SetValue(float to) {
  // Rounded before it is clamped, so the result stays within min and max even if those aren't
  // whole.
  to = std::clamp(whole ? std::round(to) : to, min, max);
  if (to == value) return;
  value = to;
  Show();
  onChange(value);
}

void Slider::Follow(const Pointer& pointer) {
  Rect box = Object().Bounds();
  // The pointer is brought into the slider's own space, so its scale and place on the screen don't
  // matter. With a box from -100 to 100, 50 is part 0.75: 7.5 of 0 to 10, or 2.5 when mirrored.
  Vec2 inside = Painter::ToScreen(Object()).Inverse() * pointer.position;
  float part = std::clamp((inside.x - box.x) / box.w, 0.f, 1.f);
  SetValue(min + (max - min) * (Of<Templates>().Turns(Object()) ? 1 - part : part));
}

void Slider::Show() {
  // An empty range counts as 0 instead of dividing by zero. The bar gets this part unturned; only
  // the knob's place is mirrored here.
  float part = max > min ? (value - min) / (max - min) : 0;
  if (bar) bar->SetFill(part);
  Rect box = Object().Bounds();
  float at = Of<Templates>().Turns(Object()) ? 1 - part : part;
  if (knob) knob->SetLocalPosition({box.x + box.w * at, box.Center().y});
}
