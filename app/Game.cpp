/*
 * Builds the engine and, with its run entered, hands over the scene names, the server file and a
 * chosen language before anything is loaded. With options.start the Splash scene follows;
 * otherwise the Services template is copied into the present scene.
 */
#include "app/Game.h"

#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "engine/Device.h"
#include "engine/core/Scenes.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"

Game::Game(Loop& loop, const Options& options) : engine(loop, options.engine) {
  ::Run::Entry entry(engine.TheRun());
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
