/*
 * Keeps offline matches as one JSON text in the preferences and turns them back into running ones.
 * Each change loads the whole list, edits that copy and stores it again; a match is found by its
 * saveGameId, which follows its place in the list. Save describes the running board, and Resume
 * fills a MatchOrder from such a description and begins it. Dice states, their counters and the
 * next step are put back by RestoreTurn, on a Board that already has its players and held dice.
 */
#include "match/SavedMatches.h"

#include <algorithm>

#include "app/PreferenceKeys.h"
#include "base/DateTime.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "match/BoardController.h"
#include "match/TheMatch.h"
#include "match/setup/MatchOrder.h"
#include "net/PlayerProfile.h"

using State = DiceFSM::eStateType;

namespace {

constexpr size_t kMost = 5;

// The names under which the states of a seat's dice are stored.
constexpr std::pair<const char*, State> kDiceStates[] = {
    {"DiceLaunchRollOneState", State::LaunchRollOneState},
    {"DiceLaunchRollTwoState", State::LaunchRollTwoState},
    {"DiceLaunchRollThreeState", State::LaunchRollThreeState},
    {"DiceIdealArenaState", State::IdealArenaState},
    {"DiceForced6OneState", State::Forced6State1},
    {"DiceForced6TwoState", State::Forced6State2},
    {"DiceForced6ThreeState", State::Forced6State3},
    {"DiceForced6FourState", State::Forced6State4},
    {"DiceAccumulatedState", State::DiceAccumulatedState},
    {"DiceAccumalationBoostHighState", State::DiceAccumulatedBooHighState},
    {"DiceAccumalationBoostEvenState", State::DiceAccumulatedBooEvenState},
    {"DiceBooHighState", State::BooHighState},
    {"DiceBooLowState", State::BooLowState},
    {"DiceBooOddState", State::BooOddState},
    {"DiceBooEvenState", State::BooEvenState},
    {"DiceNearWinState", State::NearWinState},
    {"DiceKillOppoState", State::KillOppoState},
    {"DiceSelfKillState", State::SelfKillState},
    {"DiceUndoOddState", State::UndoOddState},
    {"DiceUndoEvenState", State::UndoEvenState},
};

// The accumulated kill state has no entry of its own, so it comes back as plain KillOppoState. A
// state without a name is stored under the fourth entry, so the table's order matters.
std::string NameOfDice(State state) {
  if (state == State::DiceAccumulatedKillOppoState) state = State::KillOppoState;
  auto found = std::ranges::find(kDiceStates, state, [](auto& entry) { return entry.second; });
  return found == std::end(kDiceStates) ? kDiceStates[3].first : found->first;
}

// An unknown or empty name gives KillOppoState, not the state that NameOfDice falls back to.
State DiceFrom(const std::string& name) {
  auto found = std::ranges::find(kDiceStates, name, [](auto& entry) { return std::string(entry.first); });
  return found == std::end(kDiceStates) ? State::KillOppoState : found->second;
}

void Store(const SaveGameDetails& details) {
  Of<Device>().Protected().Set(NameOf(EKey::SAVED_GAME), ToJson(details));
  Of<Device>().SavePreferences();
}

// Ids run from 1 by place, so a removal shifts those behind it: of 1, 2, 3 without 2, the old 3
// becomes 2. An id remembered from before may then mean another match.
void Number(SaveGameDetails& details) {
  for (size_t i = 0; i < details.savedGameDatas.size(); ++i)
    details.savedGameDatas[i].saveGameId = int(i) + 1;
}

// On a locked way home the last cell of the lap is stored as the one that it stands beside.
int StoredIndex(const Position& position, int seat, int index) {
  return position.IsHomeLocked(seat) && index == Track::kLapEnd ? Track::kColumn : index;
}

// Undoes StoredIndex. The lock is worked out from quick mode and a seat without kills; the stored
// isHomePathLock isn't read.
int IndexFrom(EModeType mode, const LocalPlayer& seat, int stored) {
  bool isLocked = mode == EModeType::QUICK && seat.killCount == 0;
  return isLocked && stored == Track::kColumn ? Track::kLapEnd : stored;
}

LocalPlayer Describe(const Board& board, const Player& player) {
  auto& seat = board.SeatOf(player);
  LocalPlayer local;
  local.id = player.id;
  local.name = player.data.name;
  local.playerStatus = seat.status;
  local.color = seat.color;
  local.isBot = player.data.isBot;
  local.aiMode = player.data.aiMode;
  // A negative place is stored as 0, just like the first place; Resume tells them apart by the
  // status WON.
  local.winPosition = std::max<int>(seat.place, 0);
  local.killCount = seat.kills;
  local.died = seat.died;
  local.isHomePathLock = board.position.IsHomeLocked(player.id);
  local.diceRoll6Counter = player.fsm.diceRoll6Counter;
  local.diceRollCount = player.fsm.diceRollCount;
  local.currentState = NameOfDice(player.fsm.CurrentState());
  for (int i = 0; i < Track::kTokens; ++i) {
    PlayerToken token;
    token.id = i;
    token.color = seat.color;
    token.currIndex = StoredIndex(board.position, player.id, seat.tokens[size_t(i)]);
    token.currState = token.prevState = token.currIndex == Track::kBase   ? ETokenState::SPAWN
                                        : token.currIndex == Track::kHome ? ETokenState::HOME
                                                                          : ETokenState::IDLE;
    local.token.push_back(token);
  }
  return local;
}

SavedGameData Describe(const Board& board, const std::string& title) {
  // A turn with nothing left to play has passed, though the board may still be showing it.
  Position position = board.position;
  Next next = board.next;
  // PassTurn works on the copy, so the running board keeps its turn. The seat that follows is
  // stored as about to roll.
  if (next == Next::Pass || next == Next::Void) {
    PassTurn(position);
    next = Next::Roll;
  }
  SavedGameData saved;
  DateTime now = DateTime::Local(TheLoop().UtcMilliseconds());
  saved.title = title;
  saved.date = now.Shown("ddd,dd MMM yyyy");
  saved.time = now.Shown("HH:mm:ss");
  saved.submodeType = position.mode;
  saved.boardData.currTurn = position.turn;
  saved.boardData.diceValues = {position.held.begin(), position.held.end()};
  saved.boardData.isRollNext = next == Next::Roll;
  for (auto& player : board.player) saved.boardData.localPlayers.push_back(Describe(board, player));
  return saved;
}

}  // namespace

// With no text stored the list is empty. Damaged matches are dropped from the returned copy only;
// they leave the preference when the list is next stored.
SaveGameDetails SavedMatches::Load() {
  SaveGameDetails details;
  std::string text = Of<Device>().Protected().GetText(NameOf(EKey::SAVED_GAME));
  if (!text.empty()) ReadJson(text, details);
  // A damaged one can't be played on.
  std::erase_if(details.savedGameDatas, [](auto& saved) {
    size_t players = saved.boardData.localPlayers.size();
    return players < 2 || players > 4;
  });
  return details;
}

void SavedMatches::Save(const std::string& title) {
  // The last token is still walking home, but there is nothing left to play.
  if (TheBoard().position.IsOver()) return RemoveLoaded();
  auto& match = TheMatch();
  SaveGameDetails details = Load();
  auto& all = details.savedGameDatas;
  SavedGameData saved = Describe(TheBoard(), title);
  auto old = all.end();
  if (match.isLoadSaveGame && match.selectedSaveGameData)
    old = std::ranges::find(all, match.selectedSaveGameData->saveGameId, &SavedGameData::saveGameId);
  if (old != all.end()) {
    // Keeps place and id, so selectedSaveGameData still names this match at the next save.
    saved.saveGameId = old->saveGameId;
    *old = std::move(saved);
    return Store(details);
  }
  // With ids 1 to 5 stored, 1 goes, the others become 1 to 4 and the new one gets 5. Its id is 0
  // until Number runs.
  if (all.size() >= kMost) all.erase(all.begin());
  all.push_back(std::move(saved));
  Number(details);
  Store(details);
}

void SavedMatches::Remove(int saveGameId) {
  SaveGameDetails details = Load();
  std::erase_if(details.savedGameDatas, [&](auto& saved) { return saved.saveGameId == saveGameId; });
  Number(details);
  Store(details);
}

void SavedMatches::RemoveLoaded() {
  auto& match = TheMatch();
  // The flag is cleared before the removal, so a second call can't remove whichever match has
  // moved up to that id.
  if (std::exchange(match.isLoadSaveGame, false) && match.selectedSaveGameData)
    Remove(match.selectedSaveGameData->saveGameId);
}

std::string SavedMatches::DefaultTitle() {
  auto& match = TheMatch();
  if (match.isLoadSaveGame && match.selectedSaveGameData) return match.selectedSaveGameData->title;
  auto all = Load().savedGameDatas;
  // One more than the last title says; a title that says no number counts for its place.
  int number = int(all.size());
  if (!all.empty()) {
    const std::string& last = all.back().title;
    // Reads the number after the first space: "Game 07" gives 7, hence " 08". Without a space atoi
    // starts at the closing zero and gives 0, as it does for "My game 3"; then the count of
    // matches stands.
    if (int said = std::atoi(last.c_str() + std::min(last.find(' '), last.size())); said > 0) number = said;
  }
  // The leading space lets the search above find the number again when this text is the whole
  // title: " 09" leads to "  10".
  return (number + 1 < 10 ? " 0" : "  ") + std::to_string(number + 1);
}

void SavedMatches::Resume(const SavedGameData& saved) {
  auto& board = saved.boardData;
  MatchOrder order{.type = EGameType::PASSNPLAY,
                   .mode = saved.submodeType,
                   .players = int(board.localPlayers.size()),
                   .turn = board.currTurn,
                   .dice = board.diceValues,
                   .saved = saved};
  for (auto& seat : board.localPlayers) {
    PlayerJoinedData& player = order.seats.emplace_back();
    player.name = seat.name;
    player.color = seat.color;
    player.kills = seat.killCount;
    player.died = seat.died;
    player.isBot = seat.isBot;
    player.aiMode = seat.aiMode;
    player.status = seat.playerStatus;
    player.winIndex = seat.playerStatus == EPlayerState::WON ? seat.winPosition : -1;
    auto& stack = order.stacks.emplace_back();
    for (auto& token : seat.token) stack.push_back(IndexFrom(saved.submodeType, seat, token.currIndex));
  }
  // Seat 0 is taken to be this player's own, as a saved seat holds no user id.
  if (!order.seats.empty()) order.seats[0]._userId = ThePlayer().UserId();
  order.Begin();
}

void SavedMatches::RestoreTurn(const SavedGameData& saved, Board& board) {
  auto& held = board.position.held;
  // Serves matches that don't say what comes next: nothing held, or a 6 as the newest value, means
  // roll. Held 6, 6 rolls; held 6, 3 chooses.
  bool isRollNext = held.IsEmpty() || held[held.count - 1] == 6;
  board.next = saved.boardData.isRollNext.value_or(isRollNext) ? Next::Roll : Next::Choose;
  for (size_t i = 0; i < std::min(board.player.size(), saved.boardData.localPlayers.size()); ++i) {
    auto& local = saved.boardData.localPlayers[i];
    DiceFSM& dice = board.player[i].fsm;
    // The counters are set after the state, so the saved values stand whatever InitWithState does
    // to them.
    dice.InitWithState(DiceFrom(local.currentState));
    dice.diceRoll6Counter = local.diceRoll6Counter;
    dice.diceRollCount = local.diceRollCount;
  }
}
