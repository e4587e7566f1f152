/*
 * Fills gameConfig from local files first and then refreshes it from the server.
 * startLoadConfigFile loads the local document, starts AskServer and raises onConfig; 2.5 seconds
 * later the server is asked or, without internet, the load ends. OnConfig lays a differing
 * document over ours, caches it and raises onConfig again, while OnNoConfig tries again after 10
 * seconds if no document was read so far. IsDownloaded says that the load has ended,
 * isServerConfigFetched that the server's document was read.
 */
#include "app/ConfigLoader.h"

#include <cmath>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"

COMPONENT(ConfigLoader);

namespace {
constexpr double kBeforeServer = 2.5, kAsksAgain = 10;
}

void ConfigLoader::OnInstance() {
  // There is a document from the first moment on.
  Load();
}

void ConfigLoader::OnStart() {
  startLoadConfigFile();
}

std::string ConfigLoader::CacheFile() const {
  // The app's version is part of the name, so an updated app doesn't pick up the old cache and
  // starts from its built-in copy.
  return Of<Device>().DataFolder() + "/" + Of<Device>().version + "_gameconfig.dat";
}

void ConfigLoader::Load() {
  gameConfig = {};
  if (auto cached = Files::Load<GameConfig>(CacheFile())) {
    gameConfig = std::move(*cached);
  } else if (auto builtIn = Files::Read(Engine::Folder() + "/assets/config/gameconfig.json")) {
    ReadJson(*builtIn, gameConfig);
  }
}

void ConfigLoader::startLoadConfigFile() {
  IsDownloaded = false;
  Load();
  // Ends an AskServer that is still waiting, so two starts within 2.5 seconds lead to one request.
  StopRoutines();
  AskServer();
  onConfig();
}

Routine ConfigLoader::AskServer() {
  co_await Seconds(kBeforeServer);
  auto internet = InternetReachability::Instance();
  if (internet && internet->IsReachable())
    LoadOnlineConfig();
  else
    IsDownloaded = true;
}

void ConfigLoader::ParseVersion() {
  auto parts = Split(Of<Device>().version, '.');
  char* end = nullptr;
  // "3.4.1" gives "3.4". A version without a point leaves this empty, which the check of *end
  // alone wouldn't notice; CurrentVersion then keeps its value.
  std::string number = parts.size() > 1 ? parts[0] + "." + parts[1] : "";
  float version = std::strtof(number.c_str(), &end);
  if (number.empty() || *end) return Log::Error(" Could not parse Version...");
  CurrentVersion = version;
}

std::string ConfigLoader::currVersionStr() const {
  return Fill("{0:F1}", double(CurrentVersion));
}

void ConfigLoader::LoadOnlineConfig() {
  ParseVersion();
  std::string base = CBestHttpNetworkManager::Instance()->ConfigServer();
  if (base.empty()) {
    IsDownloaded = true;
    return;
  }
  std::string url = base + "/api/v2/json/get/LB/" + currVersionStr() + "/" +
                    std::to_string(GetPlatfromCode()) + "?conf_ver=" + UrlEncode(gameConfig.conf_ver) +
                    "&lang_ver=" + UrlEncode(gameConfig.lang_ver);
  RestAPI::CallWithFinalPath(url, "GET", {}, EAuthType::None, Handler(this, &ConfigLoader::OnConfig),
                             Handler(this, &ConfigLoader::OnNoConfig), true);
}

void ConfigLoader::OnConfig(const CRestResponse& reply) {
  IsDownloaded = true;  // also when the document can't be read
  auto json = Json::Parse(reply.Data);
  if (!json || !json->IsObject()) return Log::Error("the configuration server's document can't be read");
  std::string version = (*json)["conf_ver"].Text();
  Log::Info("Game Config Ver. {} = {}", gameConfig.conf_ver, version);
  if (version != gameConfig.conf_ver) {
    // Its sections take the place of ours as a whole; what it doesn't have stays.
    Json document = ToTree(gameConfig);
    // Only the top level is merged: when the server sends a section with one field, our other
    // fields of that section aren't kept.
    for (auto& [name, section] : json->Members()) document.Set(name, section);
    gameConfig = FromJson<GameConfig>(document);
    if (!Files::Save(CacheFile(), gameConfig)) Log::Error("Disk is full : the configuration isn't kept");
  }
  isServerConfigFetched = true;
  onConfig();
}

void ConfigLoader::OnNoConfig(const CRestErrorResponse& reply) {
  Log::Info("the configuration server didn't help: {}", reply.Problem);
  IsDownloaded = true;
  // Until it has, nothing is downloaded, and nobody gets into the city.
  CancelCalls(&ConfigLoader::LoadOnlineConfig);
  // Earlier calls were cancelled just before, so at most one retry is pending.
  if (!isServerConfigFetched) CallLater(kAsksAgain, &ConfigLoader::LoadOnlineConfig);
}

// The document in memory stays; the next Load falls back to the built-in copy.
void ConfigLoader::DeleteConfig() {
  Files::Remove(CacheFile());
}
