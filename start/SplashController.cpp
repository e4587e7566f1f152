#include "app/PreferenceKeys.h"
#include "app/SoundManager.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"

// The game begins with music, unless the player has switched it off.
class SplashController : public Component {
 private:
  void OnStart() override {
    if (Of<Device>().Protected().GetBool(NameOf(EKey::MUSIC), true))
      SoundManager::Instance()->PlayBackgroundMusic(EGameMusic::MUSIC_CITY);
  }
};
COMPONENT(SplashController);
