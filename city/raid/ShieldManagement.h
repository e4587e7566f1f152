#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "net/LoginTypes.h"

// The shields that guard the bank, and the way to more: <use template="Shields"/>. They follow the bank by
// themselves; a new one springs up once whatever is won has landed. Without a connection nobody knows them.
class ShieldManagement : public Component {
 public:
  // Where shields are hired, in any scene. The player is told what is missing for that.
  static void OpenPolicePopup();
  // So many officers could be hired at once. Newcomers aren't called to it before they have begun to build.
  static int Hireable();
  void ShowShields();
  // On the screen, where the last of so many new ones will be.
  Vec2 PlaceForNew(int count) const;
  TEMPLATE_FIELDS(_listOfGameobjectsShield, Loaders)
  OPTIONAL_FIELDS(BtnShield)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void SocketConnected(SOCKET_STATE state);
  Routine Activate();

  std::vector<Ref<SceneObject>> _listOfGameobjectsShield;  // in each "lit" is the shield
  Ref<SceneObject> Loaders;
  Ref<Button> BtnShield;
};
