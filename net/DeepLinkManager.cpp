/*
 * Turns the launch link or, failing that, the install referrer into a map of query parameters and
 * passes it to the listeners of deepLinkParsed.
 */
#include "net/DeepLinkManager.h"

#include "base/GameLink.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"

COMPONENT(DeepLinkManager);

namespace {
constexpr const char* kTaken = "isNewInstall";
}

void DeepLinkManager::OnStart() {
  auto& device = Of<Device>();
  if (device.launchLink.find(kGameLink) != std::string::npos) return OnDeepLinkActivated(device.launchLink);
  // The link travels percent-encoded behind the first "=", so its own "=" don't split it:
  // "ref=code%3D7" gives "code%3D7", decoded to "code=7".
  auto referrer = Split(device.installReferrer, '=');
  if (referrer.size() > 1) OnDeepLinkActivated(std::string(kGameLink) + "?" + UrlDecode(referrer[1]));
}

void DeepLinkManager::OnDeepLinkActivated(const std::string& link) {
  auto& store = Of<Device>().Protected();
  if (store.Has(kTaken)) return;
  Log::Info("Deep link detected: {}", link);
  // Set before the event fires, so a listener that leads back here finds the link already taken.
  store.Set(kTaken, true);
  deepLinkParsed(GetQueryParameters(link));
}

DeepLinkManager::Query DeepLinkManager::GetQueryParameters(const std::string& link) {
  Query query;
  auto pieces = Split(link, '?');
  // "code=7&&x" gives code as "7" and x as an empty text; the gap between the two "&" is skipped.
  for (auto& part : Split(pieces.size() > 1 ? pieces[1] : link, '&')) {
    if (part.empty()) continue;
    auto words = Split(part, '=');
    query.emplace(words[0], words.size() > 1 ? words[1] : "");
  }
  return query;
}
