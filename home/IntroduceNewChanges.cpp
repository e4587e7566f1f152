#include "app/ItemCollectAnimationManager.h"
#include "app/ScreenFlow.h"
#include "engine/template/Fields.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "home/MainMenuScreen.h"

// Tells players who knew the city before that it has changed: darkens all of home but the way there, where
// they hear the rest.
class IntroduceNewChanges : public Component {
 public:
  TEMPLATE_FIELDS(hand, tapToskipTextBtn)

 private:
  void OnCreate() override;
  void OnDisable() override;
  void OnLateFrame() override;
  // The way to the city; none while home isn't there.
  SceneObject* BuildButton() const;

  Ref<SceneObject> hand;
  Ref<Button> tapToskipTextBtn;
};
COMPONENT(IntroduceNewChanges);

namespace {

constexpr int kOverShade = 100;

void Raise(SceneObject& button, bool isRaised) {
  auto order = button.Get<DrawingOrder>();
  (order ? *order : button.Add<DrawingOrder>()).SetOrder(isRaised ? kOverShade : 0);
}

}  // namespace

void IntroduceNewChanges::OnCreate() {
  tapToskipTextBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
}

void IntroduceNewChanges::OnDisable() {
  if (SceneObject* button = BuildButton()) Raise(*button, false);
}

SceneObject* IntroduceNewChanges::BuildButton() const {
  auto home = MainMenuScreen::Instance();
  return home ? home->Object().FindBelow("btnBrassmoor") : nullptr;
}

void IntroduceNewChanges::OnLateFrame() {
  SceneObject* button = BuildButton();
  if (!button) return;
  bool isFree = !ScreenFlow::Instance()->IsPopActive();  // or it would lie over the popup
  Raise(*button, isFree);
  hand->SetShown(isFree);
  // The home screen arranges itself to the device.
  hand->SetWorldPosition(MiddleOf(*button));
}
