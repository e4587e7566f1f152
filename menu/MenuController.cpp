#include "menu/MenuController.h"

#include <algorithm>

#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/PreferenceKeys.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"
#include "net/RestAPI.h"

COMPONENT(MenuController);

namespace {

struct PendingRequest {
  std::string _id;
  RECORD(_id)
};

}  // namespace

void MenuController::CheckForNotificationBadge() {
  if (InternetReachability::Instance()->IsGlobalConnect())
    RestAPI::Call(NetworkConstant::friendRequest, "GET", Handler(this, &MenuController::OnPendingRequests),
                  {});
}

void MenuController::OnPendingRequests(const CRestResponse& reply) {
  int pending = int(reply.As<std::vector<PendingRequest>>().size());
  EventManager::Instance()->ExecuteEvent(EClientEvent::BADGE_NOTIFICATION, SeenRequestCount() < pending);
}

int MenuController::SeenRequestCount() const {
  return Of<Device>().Protected().GetInt(NameOf(EKey::SEEN_REQUEST_COUNT));
}
void MenuController::SetSeenRequestCount(int count) {
  Of<Device>().Protected().Set(NameOf(EKey::SEEN_REQUEST_COUNT), std::max(0, count));
}
void MenuController::UpdateSeenRequestCount() {
  SetSeenRequestCount(SeenRequestCount() - 1);
}
