#include "app/ScreenFlow.h"
#include "engine/core/Run.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

namespace {

// <veil/>: darkens the whole screen behind it, and keeps taps from it.
SceneObject& BuildVeil(SceneObject& object, FieldReader&) {
  constexpr Vec2 kOverTheEdges{800, 800};  // its parent may stand in the screen's safe part, and spring
  object.SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}, {}, kOverTheEdges});
  auto& veil = object.Add<Veil>();
  veil.SetTint(Color::Hex(0x120C3A, 0.78f));
  veil.SetCatchesTaps(true);
  return object;
}
const TemplateElement veil("veil", BuildVeil);

// The ribbon with a popup's title, across the upper edge of its panel.
void AddTitle(SceneObject& panel, const char* term, const char* words) {
  Image& ribbon = SceneObject::Make(panel, "ribbon")->Add<Image>();
  ribbon.SetArt("ui/ribbon");
  ribbon.Object().SetPlace(
      {{0.5f, 1}, {0.5f, 1}, {0.5f, 0.5f}, {0, 6}, {std::min(panel.Place().size.x - 20, 820.f), 150}});
  Text& text = SceneObject::Make(ribbon.Object(), "title")->Add<Text>();
  text.SetStyle("title");
  if (words) text.Set(words);
  if (term) text.SetTerm(term);
  text.Object().SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 16}, {-190, -50}});
}

void AddCross(SceneObject& panel, const char* name, PopupLinker& link) {
  SceneObject& cross = *SceneObject::Make(panel, name);
  cross.Add<Image>().SetArt("ui/button-stop");
  cross.Get<Image>()->SetCatchesTaps(true);
  Button& button = cross.Add<Button>();
  button.onClick += HandlerOf<>(&link, [&link, &button] {
    if (button.onClick.Count() > 1 || link.IsClosing()) return;
    // One that is a part of a screen goes with it.
    if (link.Object().GetAbove<ScreenLinker>()) return ScreenFlow::Instance()->ShowPrevScreen();
    link.back == BackKey::Own ? link.onBack() : link.PopupClose();
  });
  constexpr float kScreen = 1080, kSize = 112, kFromEdge = 12;
  float aside = std::min(-24.f, (kScreen - panel.Place().size.x - kSize) / 2 - kFromEdge);
  cross.SetPlace({{1, 1}, {1, 1}, {0.5f, 0.5f}, {aside, -14}, {kSize, kSize}});
  Image& icon = SceneObject::Make(cross, "icon")->Add<Image>();
  icon.SetArt("icons/close");
  icon.Object().SetPlace({{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 5}, {66, 66}});
  cross.mirrors = true;
  if (Of<Templates>().IsRightToLeft()) cross.MirrorPlace();
}

// <popup id="NOINTERNET" size="860 640" title="53" close="btnClose">: a panel in the middle of a darkened
// screen that springs in and shrinks away. What stands inside goes onto the panel; `close` names a red cross
// at its corner, which does what the back key does unless somebody listens to it. With at="bottom" it covers
// only the lower part, and what is above stays in sight; with at="all" it fills the screen and has no panel.
SceneObject& BuildPopup(SceneObject& object, FieldReader& reader) {
  Vec2 size = object.Place().size;
  object.SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}});
  object.Add<Fader>();
  auto& animator = object.Add<Animator>();
  animator.plan = "Popup";
  auto& link = object.Add<PopupLinker>();
  link.animator = &animator;
  link.inAnimTrigger = "In";
  link.outAnimTrigger = "Out";

  SceneObject& behind = BuildVeil(*SceneObject::Make(object, "veil"), reader);

  Image& panel = SceneObject::Make(object, "panel")->Add<Image>();
  panel.SetCatchesTaps(true);
  const char* at = reader.Attribute("at");
  if (at && std::string_view(at) == "all") {
    animator.plan = "Screen";
    panel.Object().SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}});
    return panel.Object();
  }
  const char* face = reader.Attribute("face");
  panel.SetArt(face ? face : "ui/panel");
  panel.Object().SetSize(size);
  if (at && std::string_view(at) == "bottom") {
    constexpr float kBelowTheEdge = 50;  // hides the panel's lower corners
    panel.Object().SetPlace({{0.5f, 0}, {0.5f, 0}, {0.5f, 0}, {0, -kBelowTheEdge}, size});
    behind.Get<Veil>()->SetOpacity(0.42f);
  }
  const char *title = reader.Attribute("title"), *words = reader.Attribute("titleText");
  if (title || words) AddTitle(panel.Object(), title, words);
  if (const char* close = reader.Attribute("close")) AddCross(panel.Object(), close, link);
  return panel.Object();
}
const TemplateElement popup("popup", BuildPopup);

// <screen name="MainMenuScreen" index="EMenuScreens.MAINMENU">: fills its scene and fades in. Hidden until
// the navigator shows it; with kind="OVERLAP" it lies over the one before.
SceneObject& BuildScreen(SceneObject& object, FieldReader& reader) {
  object.SetPlace({{0, 0}, {1, 1}, {0.5f, 0.5f}});
  object.Add<Fader>();
  auto& animator = object.Add<Animator>();
  animator.plan = "Screen";
  auto& link = object.Add<ScreenLinker>();
  link.animator = &animator;
  link.inAnimTrigger = "In";
  if (reader.Attribute("index")) {
    object.Add<ScreenInfo>();
    if (!reader.ShowsSamples()) object.Hide();
  }
  return object;
}
const TemplateElement screen("screen", BuildScreen);

}  // namespace
