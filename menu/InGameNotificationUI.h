#pragma once

#include "engine/ui/Button.h"
#include "menu/InGameNotifications.h"

// One banner: it comes, can be read, and goes by itself.
class InGameNotificationUI : public Component {
 public:
  void Show(Notification_Type type, const BannerContents& contents);
  void ReShow_Notification();
  Notification_Type Type() const { return type; }
  Event<> onGone;

  TEMPLATE_FIELDS(Icon, Header, Description, Slider_Progress, progress, Text_Progress, Text_Level, off,
                  Btn_Close)

 private:
  void OnCreate() override { Btn_Close->onClick += Handler(this, &InGameNotificationUI::BtnAct_Close); }
  void OnFrame() override;
  void OnDestroy() override { onGone(); }
  void SlideTo(float y, Ease ease);
  void SlideOut();
  void BtnAct_Close();
  void DestroyNotification() { Object().Destroy(); }

  Notification_Type type = Notification_Type::None;
  Ref<Image> Icon, Slider_Progress;
  Ref<::Text> Header, Description, Text_Progress, Text_Level;
  Ref<SceneObject> progress, off;
  Ref<Button> Btn_Close;
  Tween slide;
  bool wasCovered = false;
};
