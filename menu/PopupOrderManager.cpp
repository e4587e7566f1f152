/*
 * Runs the queue of popups that open by themselves in the menu. AddPopupsToList starts it and may
 * ask the server first; OnTold or the lack of a question leads to CheckPopUpList, which fills and
 * sorts the list, and ExecutePopupList works through it from the head. While isOpen is set, the
 * head is the entry on display and must keep its place. Its closing reaches OnClosed, which
 * removes it and calls for the next.
 */
#include "menu/PopupOrderManager.h"

#include <algorithm>

#include "ads/mediation/AdController.h"
#include "app/AppNotices.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/FtueFSM.h"
#include "app/GameConfig.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "base/Log.h"
#include "engine/template/Templates.h"
#include "menu/MainMenuUI.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "net/ProfileChanges.h"
#include "net/Purse.h"
#include "phone/AdConsent.h"

COMPONENT(PopupOrderManager);

namespace {

constexpr double kLooksAgain = 1;
constexpr int kRoom = 3;  // popups at a visit

// Static objects in several .cpp files register here before main, in no fixed order. A static
// inside a function is made at its first use, so it is there for whichever comes first.
std::vector<std::function<bool()>>& Obstacles() {
  static std::vector<std::function<bool()>> obstacles;
  return obstacles;
}

std::map<POPUPORDER, PopupKind>& Kinds() {
  static std::map<POPUPORDER, PopupKind> kinds;
  return kinds;
}

bool IsInFirstTutorials() {
  return FtueFSM::CurrentState() <= eFTUEState::SecondLudoFtue;
}

// A kind that nobody registered is never due. As entries join the list only through this test,
// Kinds().at can later rely on finding them.
bool IsDue(const PopupData& entry) {
  auto found = Kinds().find(entry.priority);
  if (found == Kinds().end()) return false;
  const PopupKind& kind = found->second;
  if (IsInFirstTutorials() && !kind.inTutorials) return false;
  return (entry.active == 1 || kind.evenIfOff) && kind.isDue(entry);
}

const NewPopupOrderConfig& Order() {
  return TheConfig().newPopupOrder;
}

bool IsBusy() {
  if (!SceneTransition::Instance()->IsSceneReady()) return true;  // it would go with the old menu
  if (Of<AdConsent>().IsDue() || AdController::CoversScreen()) return true;
  return std::ranges::any_of(Obstacles(), [](auto& isBusy) { return isBusy(); });
}

}  // namespace

KeepsPopupsBack::KeepsPopupsBack(std::function<bool()> isBusy) {
  Obstacles().push_back(std::move(isBusy));
}

InPopupOrder::InPopupOrder(PopupKind kind) {
  // The move is only a cast until the assignment, and the key on the left is a plain enum, so it
  // can still be read.
  Kinds()[kind.kind] = std::move(kind);
}

void PopupOrderManager::OnEnable() {
  InternetReachability::Instance()->onChange += Handler(this, &PopupOrderManager::OnInternet);
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions += Handler(this, &PopupOrderManager::SocketConnected);
  if (auto flow = ScreenFlow::Instance()) flow->onBack += Handler(this, &PopupOrderManager::ExecutePopupList);
}
void PopupOrderManager::OnDisable() {
  if (auto internet = InternetReachability::Instance())
    internet->onChange -= Handler(this, &PopupOrderManager::OnInternet);
  if (auto socket = CSocketHandler::Instance())
    socket->SocketConnectionActions -= Handler(this, &PopupOrderManager::SocketConnected);
  if (auto flow = ScreenFlow::Instance()) flow->onBack -= Handler(this, &PopupOrderManager::ExecutePopupList);
}

// Whoever came without a connection has heard nothing yet, on whichever screen they are by now.
void PopupOrderManager::OnInternet(bool available) {
  if (!available) DisableUserMask();
  // Matters only while a profile is still awaited; a list that has already been made isn't begun
  // again.
  if (available && awaitsProfile) Of<ProfileChanges>().onDoubt(0);
}

void PopupOrderManager::SocketConnected(SOCKET_STATE state) {
  // While a profile is awaited, AddPopupsToList will do the asking, so a new connection needn't.
  if (state == SOCKET_STATE::Connected && !awaitsProfile) AskServer();
}

// The menu asks for the profile as it opens.
void PopupOrderManager::OnStart() {
  awaitsProfile = true;
  if (!InternetReachability::Instance()->IsOnline()) DisableUserMask();
}

void PopupOrderManager::AddPopupsToList() {
  // What else opens by itself in the menu waits for this list as well.
  awaitsProfile = true;
  // The profile counts what popups will bring, and it may take a while until they open: being due, it is
  // held.
  for (auto& [kind, its] : Kinds())
    if (auto entry = Order().GetPopupByEnum(kind); entry && !its.held.empty() && !IsListed(kind))
      IsDue(*entry);
  // awaitsProfile stays set here, which lets OnInternet act once the connection is back.
  if (!InternetReachability::Instance()->IsOnline()) return DisableUserMask();
  EventManager::Instance()->ExecuteEvent(EClientEvent::READ_UNDELIVERD_MSG);
  // Set before asking, so that even an answer given from within ask() is taken as the start of the
  // list.
  isBeginning = true;
  if (AskServer()) return;
  isBeginning = false;
  CheckPopUpList();
}

bool PopupOrderManager::AskServer() {
  // Says no without asking, and AddPopupsToList then makes the list from what is known already.
  if (ThePlayer().IsBlocked() || AppNotices::Is_UnderMaintainance()) return false;
  auto asks = [](auto& entry) { return entry.second.ask && Order().GetPopupByEnum(entry.first); };
  auto found = std::ranges::find_if(Kinds(), asks);
  if (found == Kinds().end()) return false;
  found->second.ask();
  return true;
}

void PopupOrderManager::OnTold(std::initializer_list<POPUPORDER> kinds) {
  // The first answer builds the whole list, which covers the kinds named here. Later answers only
  // add theirs.
  if (std::exchange(isBeginning, false)) return CheckPopUpList();
  for (auto kind : kinds) AddPopUpToList(kind);
}

void PopupOrderManager::CheckPopUpList() {
  awaitsProfile = false;
  // What is to be seen of an earlier list stays the head until it is closed.
  popupList.resize(isOpen ? 1 : 0);
  // A popup still on display counts as the first of this visit, so seen starts at 1 or 0.
  seen = isOpen;
  auto shown = isOpen ? popupList.front().priority : POPUPORDER::NONE;
  if (auto& order = Order().popupOrder)
    for (auto& entry : *order)
      if (entry.priority != shown && IsDue(entry)) popupList.push_back(entry);
  // isOpen serves as 0 or 1, so sorting begins behind a head on display. Equal orderIds keep the
  // configuration's order.
  std::ranges::stable_sort(popupList.begin() + isOpen, popupList.end(), {}, &PopupData::orderId);
  // Kinds that didn't make the list won't open now, so the purse needn't hold back what they
  // bring.
  for (auto& [kind, its] : Kinds())
    if (!IsListed(kind)) Of<Purse>().Release(its.held);
  ExecutePopupList();
  DisableUserMask();
}

void PopupOrderManager::AddPopUpToList(POPUPORDER kind) {
  auto entry = Order().GetPopupByEnum(kind);
  // While a profile is awaited nothing is added, since CheckPopUpList will look at every
  // configured entry anyway.
  if (IsListed(kind) || !entry || awaitsProfile || !IsDue(*entry)) return;
  popupList.push_back(*entry);
  std::ranges::stable_sort(popupList.begin() + isOpen, popupList.end(), {}, &PopupData::orderId);
  ExecutePopupList();
}

void PopupOrderManager::ExecutePopupList() {
  using Turn = PopupKind::Turn;
  // Calls also come from outside, such as onBack; without this a waiting timer would run alongside
  // them.
  CancelCalls(&PopupOrderManager::ExecutePopupList);
  while (!popupList.empty() && !isOpen) {
    // Nobody tells when that is over.
    if (IsBusy()) return CallLater(kLooksAgain, &PopupOrderManager::ExecutePopupList);
    PopupData head = popupList.front();
    const PopupKind& kind = Kinds().at(head.priority);
    // Who went on from the last one, to see the new dice, or has opened a popup looks at that first.
    auto flow = ScreenFlow::Instance();
    // Before the first popup of a visit the player may be on any screen; after it, the next ones
    // wait until they are at home again.
    bool isElsewhere = flow->IsPopActive() || (seen > 0 && !flow->IsOn(EMenuScreens::MAINMENU));
    if (isElsewhere && kind.room != PopupKind::Room::Always)
      return CallLater(kLooksAgain, &PopupOrderManager::ExecutePopupList);
    Turn turn = HasRoom(kind) ? kind.turn(head) : Turn::Skip;
    // No timer is set here: the entry rests at the head until the next call from outside.
    if (turn == Turn::Wait) return;
    // Open is called only for Turn::Open. If it fails, isOpen stays false, the entry is dropped
    // below and the loop tries the next.
    isOpen = turn == Turn::Shown || (turn == Turn::Open && Open(kind.popup));
    // A popup of the kind Alone fills all 3 places at once, so an AsNews entry after it finds 3 <
    // 3 false and is skipped.
    if (isOpen) seen += kind.room == PopupKind::Room::Alone ? kRoom : 1;
    if (isOpen) return;
    Log::Info("Popup Order : Removing Popup from list : {}", head.name);
    popupList.erase(popupList.begin());
  }
}

bool PopupOrderManager::IsListed(POPUPORDER kind) const {
  return std::ranges::count(popupList, kind, &PopupData::priority) > 0;
}

bool PopupOrderManager::HasRoom(const PopupKind& kind) const {
  using enum PopupKind::Room;
  return kind.room == Always || kind.room == AsPresent || seen < (kind.room == Alone ? 1 : kRoom);
}

bool PopupOrderManager::Open(EPopup popup) {
  auto flow = ScreenFlow::Instance();
  flow->ShowPopup(popup);
  // None was made when it is open already, from an earlier list.
  auto link = flow->Find(popup);
  if (!link) return false;
  auto closed = Handler(this, &PopupOrderManager::OnPopupClosed);
  // Removed before it is added, so a popup that is shown repeatedly calls the handler once for
  // each closing.
  link->onClosed -= closed;
  link->onClosed += closed;
  return true;
}

void PopupOrderManager::DisableUserMask() {
  if (auto menu = MainMenuUI::Instance()) menu->setMenuMask(false);
}

void PopupOrderManager::HideAllPopupsFromTheList() {
  // Emptied before the popups close, so that OnPopupClosed finds no head and doesn't call up the
  // next one.
  popupList.clear();
  isOpen = isBeginning = false;
  DisableUserMask();
  ScreenFlow::Instance()->RemoveAllActivePopups();
}

void PopupOrderManager::OnPopupClosed(EPopup popup) {
  // Popups opened by others close as well; only the one that belongs to the head moves the queue
  // on.
  if (!popupList.empty() && Kinds().at(popupList.front().priority).popup == popup)
    OnClosed(popupList.front().priority);
}

void PopupOrderManager::OnClosed(POPUPORDER kind) {
  // A second report of the same closing finds isOpen false and can't remove the entry behind it.
  if (!isOpen || popupList.empty() || popupList.front().priority != kind) return;
  isOpen = false;
  popupList.erase(popupList.begin());
  // Not from within: perhaps the whole scene is about to go.
  CallLater(0, &PopupOrderManager::ExecutePopupList);
}
