#pragma once

#include "engine/ui/Button.h"

// The button that leads from the home screen to friends' rooms. Whoever still has a table comes back to it
// instead. While the live connection is on its way back, the button waits with the player.
class PlayWithFriendsModeSelection : public Component {
 public:
  TEMPLATE_FIELDS(loaderPrivate)

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnSelect();
  Routine WaitForSocket();
  void SetLoading(bool to);
  void OnChecked(bool isFree);

  Ref<SceneObject> loaderPrivate;
};
