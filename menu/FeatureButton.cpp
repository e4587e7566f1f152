/*
 * Builds the `<feature>` element in code and keeps its badge, word and movement up to date.
 * FeatureBuilder makes the parts and hands them to FeatureButton; a HomeFeature on the same object
 * then drives them once a second through ShowNews.
 */
#include "menu/FeatureButton.h"

#include "engine/template/Templates.h"
#include "net/InternetReachability.h"

COMPONENT(FeatureButton);

namespace {
constexpr Vec2 kSize{150, 172};
constexpr float kFace = 132, kIcon = 92, kBadge = 60;
}  // namespace

struct FeatureBuilder {
  static SceneObject& Build(SceneObject& object, FieldReader& reader) {
    // A missing attribute becomes an empty string.
    auto said = [&](const char* name) {
      auto value = reader.Attribute(name);
      return std::string(value ? value : "");
    };
    auto add = [](SceneObject& to, const char* name, Placement place) -> SceneObject& {
      SceneObject& part = *SceneObject::Make(to, name);
      part.SetPlace(place);
      return part;
    };
    auto& feature = object.Add<FeatureButton>();
    feature.term = said("term");
    object.Add<TapArea>();
    object.Add<Button>();
    object.SetSize(kSize);

    SceneObject& face = add(object, "face", {{0.5f, 1}, {0.5f, 1}, {0.5f, 1}, {}, {kFace, kFace}});
    face.Add<Image>().SetArt("ui/button-" + said("mood"));
    SceneObject& icon = add(face, "icon", {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 7}, {kIcon, kIcon}});
    icon.Add<Image>().SetArt(said("icon"));
    icon.Get<Image>()->keep = true;
    feature.icon = &icon.Add<Animator>();
    feature.icon->plan = "Feature";

    SceneObject& label = add(object, "label", {{0.5f, 0}, {0.5f, 0}, {0.5f, 0}, {0, -2}, {184, 52}});
    feature.label = &label.Add<::Text>();
    feature.label->SetStyle("label");
    feature.label->SetFontSize(38);
    feature.label->SetTerm(feature.term);

    SceneObject& badge = add(face, "badge", {{1, 1}, {1, 1}, {0.5f, 0.5f}, {-8, -8}, {kBadge, kBadge}});
    badge.Add<Image>().SetArt("ui/badge");
    // Hidden until SetBadge gets a number above 0.
    badge.Hide();
    feature.badge = &badge;
    feature.count = &add(badge, "count", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 1}, {-14, -14}}).Add<::Text>();
    feature.count->SetStyle("label");
    return object;
  }
};
static const TemplateElement feature("feature", FeatureBuilder::Build);

void FeatureButton::SetBadge(int number, bool calls) {
  // A number calls by itself: SetBadge(3) shows 3 and moves, SetBadge(0, true) moves without a
  // badge. The animator hears of it just when that changes.
  calls |= number > 0;
  if (std::exchange(isCalling, calls) != calls) icon->SetBool("calls", calls);
  if (number > 0) count->Set(std::to_string(number));
  badge->SetShown(number > 0);
}

void FeatureButton::SetLabel(const std::string& text) {
  // ShowNews may say the same word every second, so an unchanged text is left alone.
  if (label->Shown() != text) label->Set(text);
}

void FeatureButton::ResetLabel() {
  if (label->Term() != term) label->SetTerm(term);
}

void HomeFeature::OnCreate() {
  Own().OnClick() += Handler(this, &HomeFeature::Open);
  ShowNews();  // at once: what isn't there now never shows
  CallEvery(1, 1, &HomeFeature::ShowNews);
}

// Clears badge and word itself when it returns true, so ShowNews can stop there. What hasn't been
// told is dark even with a connection.
bool HomeFeature::IsInTheDark(bool isTold) {
  if (isTold && InternetReachability::Instance()->IsOnline()) return false;
  Own().SetBadge(0);
  Own().ResetLabel();
  return true;
}
