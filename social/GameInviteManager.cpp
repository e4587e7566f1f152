#include "social/GameInviteManager.h"

#include <cmath>

#include "account/AccountNotices.h"
#include "account/AppNotices.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "base/Log.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "lobby/PrivateRoom.h"
#include "lobby/PrivateRoomRequest.h"
#include "match/LudoController.h"
#include "match/TheMatch.h"
#include "menu/InsufficientPopups.h"
#include "menu/MenuTap.h"
#include "net/CSocketRegisterEventListener.h"
#include "net/InternetReachability.h"
#include "net/Purse.h"
#include "net/SocketController.h"
#include "social/FriendRequests.h"

COMPONENT(GameInviteManager);

namespace {
constexpr int kGameFriend = 1, kDone = 200, kGone = 404;
constexpr double kPatience = 8, kLocked = 60;
}  // namespace

void GameInviteManager::OnStart() {
  CSocketRegisterEventListener::Instance()->Register(PushReceiver::GameInviteManager,
                                                     ESocketCallType::AutoLogoutResponce,
                                                     {this, [this](const std::string&) { OnAutoLogout(); }});
  EventManager::Instance()->RegisterEvent(EInivte::SetInviteData,
                                          Handler(this, &GameInviteManager::SendInvitation));
}

void GameInviteManager::Challenge(const std::string& userId) {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  auto& room = TheMatch().roomTableId;
  if (IsIn(EScene::Ludo) && !room.privateCode.empty())
    return SendInvitation(room.privateCode, room.tableId, userId, kGameFriend);
  OfPlayer<PrivateRoom>().creatOrJoinRoomIndex = 0;
  OpenMenuScreen(EMenuScreens::PRIVATE_MODE);
  EventManager::Instance()->ExecuteEvent(EInivte::SendInvite, userId, kGameFriend);
}

int GameInviteManager::SecondsUntilNextInvitation(const std::string& userId) const {
  auto& invited = OfPlayer<FriendLists>().gfInviteList;
  auto found = invited.find(userId);
  return found == invited.end() ? 0 : std::max(0, int(std::ceil(found->second - TheLoop().Now())));
}

void GameInviteManager::SendInvitation(std::string privateCode, std::string tableId, std::string userId,
                                       int kind) {
  auto answered = [this, userId](const std::string& answer) {
    int status = FromJson<GameInviteSentData>(answer).status;
    if (status == kDone) return ToastManager::Instance()->ShowToast("Invitation sent");
    OfPlayer<FriendLists>().gfInviteList.erase(userId);
    ToastManager::Instance()->ShowToast("Something Went Wrong");
  };
  OfPlayer<FriendLists>().gfInviteList[userId] = TheLoop().Now() + kLocked;
  GameInviteData invitation{
      .tableId = tableId, .receiverId = userId, .type = kind, .privateCode = privateCode};
  SocketController::Emit(ESocketCallType::GameInvite, invitation, SocketCallback(this, answered), kPatience);
}

void GameInviteManager::Forget(const std::string& tableId) {
  std::erase_if(OfPlayer<FriendLists>().requests, [&](auto& one) { return one.tableId == tableId; });
  FriendRequests::Instance()->onList(ListType::Request, true);
}

void GameInviteManager::Answer(const RequestResponceData& invitation, InviteAnswer answer) {
  if (!InternetReachability::Instance()->IsConnectionAvailable(true)) return;
  auto lobby = PrivateRoomRequest::LobbyOf(EModeType(invitation.mode), invitation.lobbyId);
  bool accepts = answer == InviteAnswer::Accept;
  if (accepts && lobby && !Of<Purse>().CanPay({.coins = lobby->betCoins}))
    return InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
  auto answered = [=, this](const std::string& reply) {
    int status = FromJson<SocketReply<Json>>(reply).status;
    if (status != kDone && status != kGone)
      return ToastManager::Instance()->ShowToast("Something Went Wrong");
    if (answer != InviteAnswer::Wait || status == kGone) Forget(invitation.tableId);
    if (accepts && status == kGone) ToastManager::Instance()->ShowToast("Room expired");
    if (accepts && status == kDone) PrivateRoomRequest::Instance()->JoinRoomCall(invitation.privateCode);
  };
  SocketController::Emit(ESocketCallType::ResponseGameInvite,
                         GameInviteResponceData{invitation.tableId, int(answer)},
                         SocketCallback(this, answered), kPatience);
}

void GameInviteManager::OnAutoLogout() {
  auto& notices = Of<AccountNotices>();
  bool isAtLogin = IsIn(EScene::Menu) && ScreenFlow::Instance()->curScreenId == int(EMenuScreens::LOGIN);
  if (notices.autoLogout || isAtLogin) return Log::Info("Auto Logout Popup: is already opened");
  notices.autoLogout = true;
  if (IsIn(EScene::Menu)) return CheckforAutoLogOut();
  if (auto match = LudoController::Instance()) return match->BackClicked();
  SceneTransition::Instance()->ChangeScene(EScene::Menu, SceneTransitionType::Cloud);
}

void GameInviteManager::CheckforAutoLogOut() {
  // These notices leave no way to sign in anyway.
  bool isShutOut = AppNotices::Is_UnderMaintainance() || AppNotices::IsForceUpdateOn();
  if (!IsIn(EScene::Menu) || !Of<AccountNotices>().autoLogout || isShutOut) return;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::AUTOLOGOUT);
}
