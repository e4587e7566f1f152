#include "app/Game.h"

#include "app/Scenes.h"
#include "engine/core/Scenes.h"
#include "net/CBestHttpNetworkManager.h"

Game::Game(Loop& loop, const Options& options) : engine(loop, options.engine) {
  ::Run::Entry entry(engine.TheRun());
  std::vector<std::string> names;
  for (EScene scene : AllOf<EScene>()) names.push_back(NameOf(scene));
  Of<Scenes>().SetNames(names);
  Of<CBestHttpNetworkManager::ServerFile>().path = options.servers;
  if (options.start) Of<Scenes>().Load(int(EScene::Splash));
}
