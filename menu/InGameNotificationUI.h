/*
 * Shows the contents of a notification, while the Banner on the same object takes care of its
 * sliding and leaving.
 */
#pragma once

#include "engine/ui/Button.h"
#include "menu/Banner.h"
#include "menu/InGameNotifications.h"

// A banner about what the player has reached.
class InGameNotificationUI : public Component {
 public:
  void Show(Notification_Type type, const BannerContents& contents);
  Notification_Type Type() const { return type; }

  TEMPLATE_FIELDS(Icon, Header, Description, Slider_Progress, progress, Text_Progress, Text_Level, off,
                  Btn_Close)

 private:
  // Needs a Banner on this object, whose Close slides it out before destroying it.
  void OnCreate() override { Btn_Close->onClick += Handler(Get<Banner>(), &Banner::Close); }

  // The type that Show was last given.
  Notification_Type type = Notification_Type::None;
  Ref<Image> Icon, Slider_Progress;
  Ref<::Text> Header, Description, Text_Progress, Text_Level;
  Ref<SceneObject> progress, off;
  Ref<Button> Btn_Close;
};
