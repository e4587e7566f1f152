/*
 * Gives the engine the scene names, the server file and the language, and then loads the splash or
 * copies in the services alone. Open adds one scene or template by its name later.
 */
#include "start/Game.h"

#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenLinker.h"
#include "engine/Device.h"
#include "engine/core/Scenes.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"

Game::Game(Loop& loop, const Options& options) : engine(loop, options.engine) {
  ::Run::Entry entry(engine.TheRun());
  // A name's place has to match the number of its EScene value, as the splash is loaded by number
  // below.
  std::vector<std::string> names;
  for (EScene scene : AllOf<EScene>()) names.push_back(NameOf(scene));
  Of<Scenes>().SetNames(names);
  Of<CBestHttpNetworkManager::ServerFile>().path = options.servers;
  if (options.language) Of<Device>().Protected().Set(kSelectedLanguageIndex, int(*options.language));
  if (options.start)
    Of<Scenes>().Load(int(EScene::Splash));
  else
    Of<Templates>().Copy("Services", Of<Stage>().Scene());
}

bool Game::Open(const std::string& name) {
  ::Run::Entry entry(engine.TheRun());
  // A scene goes before a template of the same name.
  if (EnumFrom<EScene>(name)) {
    Of<Scenes>().Load(name);
    return true;
  }
  SceneObject* made = Of<Templates>().Copy(name, Of<Stage>().Scene());
  if (!made) return false;
  if (auto popup = made->Get<PopupLinker>()) popup->PlayInAnim();
  if (auto screen = made->Get<ScreenLinker>()) screen->PlayInAnim();
  return true;
}
