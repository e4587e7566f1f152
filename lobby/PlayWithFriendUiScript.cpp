/*
 * Creates a private room at a chosen place or joins one by its code, on two panels of one screen.
 * The rules decide which list of places counts; Show settles on an index in it, remembers it and
 * draws the place with its bet and prizes. The code goes through OnCode, which fills the cells and
 * decides whether Join can be tapped. Create and Join check first and then both hand over to the
 * private room request.
 */
#include "lobby/PlayWithFriendUiScript.h"

#include <cmath>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AbbrevationUtility.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/OfPlayer.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "lobby/GameModeInfoScreenScript.h"
#include "lobby/LobbieConfigManager.h"
#include "lobby/StoredChoice.h"
#include "match/setup/Bet.h"
#include "match/setup/PrivateRoom.h"
#include "match/setup/PrivateRoomRequest.h"
#include "net/PlayerProfile.h"

COMPONENT(PlayWithFriendUiScript);

namespace {

constexpr float kCreateHeight = 1020, kJoinHeight = 820;
constexpr int kCodeLength = 6, kTokens = 4;

// The chosen one of two stands out.
void Choose(Button& chosen, Button& other) {
  for (Button* button : {&chosen, &other}) button->Object().FindBelow("chosen")->SetShown(button == &chosen);
}

}  // namespace

std::vector<LobbiesModelData> PlayWithFriendUiScript::Lobbies() const {
  auto rooms = LobbieConfigManager::CurrentLobbies().PRIVATE;
  // A list that isn't there counts as empty. The places are fetched anew at each call, so callers
  // have to test their index against the list they just got.
  return (mode == EModeType::QUICK ? rooms.QUICK : rooms.CLASSIC).value_or(std::vector<LobbiesModelData>());
}

void PlayWithFriendUiScript::OnCreate() {
  // Goes through LeaveJoin and not straight to ShowJoin, so that a code typed so far is cleared.
  createScreenBtn->onClick += Handler(this, &PlayWithFriendUiScript::LeaveJoin);
  joinScreenBtn->onClick += {this, [this] { ShowJoin(true); }};
  ClassicBtn->onClick += {this, [this] { SelectMode(EModeType::CLASSIC); }};
  QuickBtn->onClick += {this, [this] { SelectMode(EModeType::QUICK); }};
  btnMinus->onClick += {this, [this] { Step(-1); }};
  btnPlus->onClick += {this, [this] { Step(1); }};
  gameModeInfoBtn->onClick += {this, [this] { GameModeInfoScreenScript::Open(mode); }};
  createRooBtn->onClick += Handler(this, &PlayWithFriendUiScript::Create);
  joinRoomBtn->onClick += Handler(this, &PlayWithFriendUiScript::Join);
  tglUndo->onChange += {this, [](bool on) { Of<Device>().Protected().Set("pwf_undoVal", on); }};
  inputRoomCode->onChange += {this, [this](const std::string& code) { OnCode(code); }};
  inputRoomCode->filter = InputField::OnlyDigits;
}

void PlayWithFriendUiScript::OnEnable() {
  // Has to come before SelectMode, which would otherwise return to the place of the last visit and
  // not pick one by the present coins.
  for (auto& last : lastLobby) last.reset();
  EventManager::Instance()->RegisterEvent(EInivte::SendInvite,
                                          Handler(this, &PlayWithFriendUiScript::RememberFriend));
  Of<Purse>().onChange += Handler(this, &PlayWithFriendUiScript::UpdateCurrentLobbyOnSuccess);
  auto& store = Of<Device>().Protected();
  // Undo is on until the player has switched it off.
  tglUndo->SetOnSilently(store.GetBool("pwf_undoVal", true));
  SelectMode(StoredMode(EKey::PWF_DEFAULT_MODE));
  ShowJoin(false);
}

void PlayWithFriendUiScript::OnDisable() {
  auto events = EventManager::Instance();
  if (!events) return;
  events->UnRegisterEvent(EInivte::SendInvite, Handler(this, &PlayWithFriendUiScript::RememberFriend));
  Of<Purse>().onChange -= Handler(this, &PlayWithFriendUiScript::UpdateCurrentLobbyOnSuccess);
}

void PlayWithFriendUiScript::ShowJoin(bool join) {
  panel->SetSize({panel->Size().x, join ? kJoinHeight : kCreateHeight});
  createRoom->SetShown(!join);
  createRooBtn->Object().SetShown(!join);
  joinRoomScreen->SetShown(join);
  Choose(join ? *joinScreenBtn : *createScreenBtn, join ? *createScreenBtn : *joinScreenBtn);
  // A code that was kept in the field isn't typed again, so the cells and the Join button are
  // brought in line with it here.
  OnCode(inputRoomCode->Value());
  if (join) inputRoomCode->Focus();
}

// Whoever only fetches the coins for a friend's room finds its code again.
void PlayWithFriendUiScript::LeaveJoin() {
  // Cleared before ShowJoin, which draws the cells from the field's value.
  inputRoomCode->SetValue("");
  ShowJoin(false);
}

void PlayWithFriendUiScript::SelectMode(EModeType to) {
  mode = to;
  Of<Device>().Protected().Set(NameOf(EKey::PWF_DEFAULT_MODE), int(mode));
  bool isQuick = mode == EModeType::QUICK;
  Choose(isQuick ? *QuickBtn : *ClassicBtn, isQuick ? *ClassicBtn : *QuickBtn);
  // The flag serves as index: 0 for the classic rules, 1 for the quick ones. Without a remembered
  // place, one is picked by the coins.
  auto& last = lastLobby[isQuick];
  Show(last ? *last : FavorableLobby(Lobbies(), ThePlayer().coins));
}

void PlayWithFriendUiScript::Step(int by) {
  // A step past either end is ignored by Show.
  Show(currentLobbyId + by);
}

void PlayWithFriendUiScript::Show(int index) {
  auto lobbies = Lobbies();
  // Stands before the range test, because an empty list ends the method there and Create must be
  // switched off all the same.
  createRooBtn->SetUsable(!lobbies.empty());
  // An index outside the list changes neither the choice nor what is shown of it.
  if (index < 0 || index >= int(lobbies.size())) return;
  auto& lobby = lobbies[size_t(index)];
  lastLobby[mode == EModeType::QUICK] = currentLobbyId = index;
  auto& store = Of<Device>().Protected();
  store.Set(NameOf(EKey::PWF_DEFAULT_LOBBY), index);
  store.Set("pwf_lobbyID", lobby.lobbyId);
  btnMinus->SetUsable(index > 0);
  btnPlus->SetUsable(index + 1 < int(lobbies.size()));
  ShowPlace(lobby, *lobbyPicture, *lobbyName);
  ShowBet(lobby, *txtEntryAmount);
  // The winner gets the more, the more of them play; nobody knows yet how many will come.
  auto &ofTwo = lobby.rewards.twoPlayers.bricks, &ofFour = lobby.rewards.fourPlayers.bricks;
  // The range runs from the prize among two to the prize among four. Both lists need an entry,
  // since front may not be called on an empty one.
  if (!ofTwo.empty() && !ofFour.empty())
    txtWinningAmount->Set(AbbrevationUtility::AbbreviateNumber(ofTwo.front()) + "–" +
                          AbbrevationUtility::AbbreviateNumber(ofFour.front()));
}

void PlayWithFriendUiScript::OnCode(const std::string& code) {
  // With "407" the first three cells show 4, 0 and 7, and the rest are emptied, which also removes
  // a cursor left in them.
  for (size_t i = 0; i < digit.size(); ++i) digit[i]->Set(i < code.size() ? code.substr(i, 1) : "");
  // Only a full code of six digits can be sent.
  joinRoomBtn->SetUsable(code.size() == kCodeLength);
}

void PlayWithFriendUiScript::OnFrame() {
  auto flow = ScreenFlow::Instance();
  // The back key is taken only while this screen is in front and no popup covers it. On the join
  // panel it leads back to the create panel.
  bool isCurrent = flow && !flow->IsPopActive() && flow->IsOn(EMenuScreens::PRIVATE_MODE);
  if (isCurrent && joinRoomScreen->IsShown() && Of<Input>().TakeBack()) return LeaveJoin();
  // The cell that is typed into next blinks.
  bool isOn = inputRoomCode->HasFocus() && std::fmod(Of<Stage>().Time(), 1.0) < 0.6;
  // The length of the code is also the index of the next cell: after "407" it is 3, the fourth
  // cell. The cursor shows for the first 0.6 of each second, and once the code fills the cells
  // there is none left to blink.
  size_t next = inputRoomCode->Value().size();
  if (next < digit.size()) digit[next]->Set(isOn ? "|" : "");
}

void PlayWithFriendUiScript::Create() {
  auto lobbies = Lobbies();
  // The list is fetched again and may be shorter than when the place was shown.
  if (currentLobbyId >= int(lobbies.size())) return;
  auto& lobby = lobbies[size_t(currentLobbyId)];
  // The connection is tested first, so an offline player is told of that before the bet is looked
  // at. No room is requested unless both tests pass.
  if (TellIfOffline() || !CanBet(lobby.betCoins)) return;
  ServerGameInit room{CheatObj_TokenPlacement->Positions()};
  room.gameType = EGameType::PRIVATE;
  room.mode = mode;
  room.lobbyId = lobby.lobbyId;
  room.pawns = kTokens;
  room.undoActivated = tglUndo->IsOn();
  PrivateRoomRequest::Instance()->Create(room);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_type, "pwf");
}

void PlayWithFriendUiScript::Join() {
  // Unlike Create, this checks no bet: the screen has only the code here, not the place that the
  // friend chose.
  if (TellIfOffline()) return;
  if (inputRoomCode->Value().empty()) return ToastManager::Instance()->ShowToast("Please Enter Private Code");
  PrivateRoomRequest::Instance()->JoinRoomCall(inputRoomCode->Value(), {},
                                               CheatObj_TokenPlacement->Positions());
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_type, "pwf");
}

void PlayWithFriendUiScript::RememberFriend(std::string id, int kind) {
  OfPlayer<PrivateRoom>().receiverId = std::move(id);
  OfPlayer<PrivateRoom>().InviteType = kind;
}
