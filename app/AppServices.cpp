// What features ask of the application beyond its start.
#include "app/AppManager.h"
#include "app/GameConfig.h"
#include "app/GenericEconomyHeaderController.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "engine/GameAssets.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/PlayerProfile.h"

// Needs both a selected server and the configuration's abConfig; if either is missing, the store
// keeps the address it had. That is why it is called when the server changes and again when the
// configuration has come.
void AppManager::SetABRunTimePath() {
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  auto& stores = GameConfigRef().abConfig;
  if (!server || !stores) return;
  // Any server type other than Development and Stagging takes downloadURL.
  std::string path = server->m_ServerType == ServerType::Development ? stores->downloadURLForDev
                     : server->m_ServerType == ServerType::Stagging  ? stores->downloadURLForStag
                                                                     : stores->downloadURL;
  // Without an address of its own the store lies on the game's server.
  if (path.find("://") == path.npos) path = server->m_ApiBaseURL + "/" + path;
  // One slash at the end is dropped, so "art/" on the game's server becomes the base address
  // followed by "/art".
  if (path.ends_with('/')) path.pop_back();
  Log::Info("ABPath.RuntimePath : {}, Server : {}", path, NameOf(server->m_ServerType));
  Of<GameAssets>().SetAddress(path);
}

void AppManager::InitGenericEconomyHeader(SceneObject& parent) {
  Of<Templates>().Copy("EconomyHeader", parent);
}

void AppManager::ToggleGenericEconomyHeader(bool shown) {
  // Without a header there is nothing to toggle, and the call does nothing.
  if (auto header = GenericEconomyHeaderController::Instance()) header->ToggleTopHUD(shown);
}

void AppManager::ShowErrorToast(int status) {
  auto server = m_BestHttpNetworkManager->CurrentSelectedServer();
  // These four statuses bring no toast, even on a server that has such messages switched on.
  bool isQuiet = status == 200 || status == 201 || status == 1200 || status == 1201;
  if (!server || !server->activeToastMessage || isQuiet) return;
  ToastManager::Instance()->ShowErrorToast(status == 400 ? "BadRequestError 400  :::  400"
                                                         : "Something went wrong  for call " +
                                                               std::to_string(status) + " Request");
}
