/*
 * Sets up a match on one device and hands it on as a match order. The number of players, the rules
 * and the colours are kept in the preferences, and ShowSeats redraws the screen from there after a
 * change. The token count is kept here, and who is a bot is kept by the seats; ShowBots trims the
 * bots to what the number of players allows. Play collects the seats in use and sorts them in the
 * order of the board.
 */
#include "lobby/PassNPlayUiScript.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/PreferenceKeys.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "city/City.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "lobby/GameModeInfoScreenScript.h"
#include "lobby/PlayerNameEditScript.h"
#include "lobby/StoredChoice.h"
#include "match/SavedMatches.h"
#include "match/setup/MatchOrder.h"
#include "net/PlayerProfile.h"

COMPONENT(PassNPlayUiScript);

namespace {

constexpr int kColors = 4;
constexpr int kPeople = 2;  // at least
constexpr int kBots = 2;    // at most
constexpr int kTokens = 4;

int Players() {
  // A stored 0 counts as 2 and a stored 9 as 4.
  return std::clamp(StoredChoice(EKey::PNP_DEFAULT_NO_PLAYER), 2, 4);
}
EModeType Mode() {
  return StoredMode(EKey::PNP_DEFAULT_MODE);
}

using Colors = std::array<EColor, kColors>;

EColor After(EColor color, int steps) {
  // Wraps around after the last colour: two steps on from 3 is 1.
  return EColor((int(color) + steps) % kColors);
}
int StepsTo(EColor from, EColor to) {
  // Adding kColors keeps the remainder from going negative: from 3 to 1 it is (1 - 3 + 4) % 4 = 2
  // steps.
  return (int(to) - int(from) + kColors) % kColors;
}

// Each seat has its own, also those where nobody plays today. Kept are the first one's and how many colours
// further the others are. Two always sit opposite each other.
Colors ChosenColors() {
  constexpr std::string_view kInTurn = "123";
  auto first = EColor(std::clamp(StoredChoice(EKey::PNP_DEFAULT_COLOR), 0, kColors - 1));
  std::string steps = Of<Device>().Protected().GetText(kPassColorSteps);
  // Two players get the distance 2, and "213" still gives the hidden seats the colours left over.
  // The stored steps aren't touched, so they count again with three or four players. A text that
  // is no rearrangement of "123", such as "112", is replaced; it could give two seats one colour
  // or be too short for the reads below.
  if (Players() == 2)
    steps = "213";
  else if (!std::ranges::is_permutation(steps, kInTurn))
    steps = kInTurn;
  return {first, After(first, steps[0] - '0'), After(first, steps[1] - '0'), After(first, steps[2] - '0')};
}

void Keep(const Colors& colors) {
  auto& store = Of<Device>().Protected();
  store.Set(NameOf(EKey::PNP_DEFAULT_COLOR), int(colors[0]));
  std::string steps;
  // The colours 2, 3, 0, 1 are kept as a first colour of 2 and the steps "123".
  for (int seat = 1; seat < kColors; ++seat) steps += char('0' + StepsTo(colors[0], colors[size_t(seat)]));
  store.Set(kPassColorSteps, steps);
}

// Everybody at once: they stay in the same order.
void TurnColors(int steps) {
  // Only the first colour has to change, since the others are stored as distances from it.
  auto first = After(ChosenColors()[0], steps);
  Of<Device>().Protected().Set(NameOf(EKey::PNP_DEFAULT_COLOR), int(first));
}

}  // namespace

void PassNPlayUiScript::OnCreate() {
  auto choose = [this](Ref<Toggle>& toggle, EKey key, int value) {
    Chooses(*toggle, key, value, Handler(this, &PassNPlayUiScript::ShowSeats));
  };
  choose(tgl2p, EKey::PNP_DEFAULT_NO_PLAYER, 2);
  choose(tgl3p, EKey::PNP_DEFAULT_NO_PLAYER, 3);
  choose(tgl4p, EKey::PNP_DEFAULT_NO_PLAYER, 4);
  choose(tglClassic, EKey::PNP_DEFAULT_MODE, int(EModeType::CLASSIC));
  choose(tglQuick, EKey::PNP_DEFAULT_MODE, int(EModeType::QUICK));
  for (size_t i = 0; i < seats.size(); ++i) {
    seats[i]->onBot += Handler(this, &PassNPlayUiScript::OnBot);
    seats[i]->onColor += {this, [this, i] { OnColor(i); }};
  }
  ResetColor->onClick += Handler(this, &PassNPlayUiScript::ColorSelectionClockwise);
  btnBoard->onClick += Handler(boardInventory.get(), &BoardInventory::Open);
  btnTokens->onClick += {this, [this] {
                           SetTokens(tokens == kTokens ? kTokens / 2 : kTokens);
                           PunchScale(tokenCount->Object(), 0.3f, 0.3, 2);
                         }};
  btnPlay->onClick += Handler(this, &PassNPlayUiScript::OnClickPlay);
  btnLoadSaveGame->onClick +=
      {this, [] { ScreenFlow::Instance()->ShowScreen(EMenuScreens::LOAD_SAVED_GAME); }};
  btnPlayOn->onClick += {this, [this] {
                           // Switched off before the match begins, so that a second tap can't
                           // begin it again.
                           btnPlayOn->SetUsable(false);
                           MatchOrder{.isLastSaved = true}.Begin();
                         }};
  gameModeInfoBtn->onClick += {this, [] { GameModeInfoScreenScript::Open(Mode()); }};
}

void PassNPlayUiScript::OnEnable() {
  tgl2p->SetOnSilently(Players() == 2);
  tgl3p->SetOnSilently(Players() == 3);
  tgl4p->SetOnSilently(Players() == 4);
  tglClassic->SetOnSilently(Mode() == EModeType::CLASSIC);
  tglQuick->SetOnSilently(Mode() == EModeType::QUICK);
  // The token count is not stored; each opening starts with four.
  SetTokens(kTokens);
  btnPlayOn->Object().SetShown(!SavedMatches::Load().savedGameDatas.empty());
  boardInventory->Object().Hide();  // the screen may have been left from there
  ShowSeats();
  Of<Tweens>().Kill(*colorHolderNew, true);  // it turns when the colours do
}

// The first seat's colour lies at the lower left, as on the board.
void PassNPlayUiScript::ShowSeats() {
  btnTokens->Object().SetShown(Mode() == EModeType::CLASSIC);  // by the quick rules one is enough anyway
  Colors colors = ChosenColors();
  // A quarter turn for each colour: colour 0 stands at 90 degrees, and colour 3 wraps around to 0.
  TurnTo(*colorHolderNew, float(90 * int(After(colors[0], 1))), 0.3).With(Ease::OutBack);
  for (int i = 0; i < int(seats.size()); ++i) {
    auto& seat = seats[size_t(i)];
    // Seats that are hidden still get their colour below, so they are right when a larger number
    // shows them.
    seat->Object().SetShown(i < Players());
    seat->SetupEditNameScreen(i, colors[size_t(i)]);
  }
  // Comes after the number of players is settled, since the limit for bots follows from it.
  ShowBots();
}

// Who gives one seat more to the computer gets a place more for people.
void PassNPlayUiScript::OnBot() {
  // The seat that was just switched already counts. With two players and one bot, 1 + 2 is more
  // than 2, so the toggle for three goes on; two bots call for four. The toggle is not set
  // silently, because its handler stores the number and redraws the seats.
  auto bots = int(std::ranges::count_if(seats, [](auto& seat) { return seat->IsBot(); }));
  if (bots + kPeople <= Players()) return ShowBots();
  (bots == 1 ? tgl3p : tgl4p)->SetOn(true);
}

// The first seat is the player's own.
void PassNPlayUiScript::ShowBots() {
  // Two players leave room for no bot, three for one and four for two.
  int most = Players() - kPeople, bots = 0;
  for (int i = 1; i < int(seats.size()); ++i) {
    auto& seat = seats[size_t(i)];
    // Bots are kept in seat order until the limit is reached; later ones and those on hidden seats
    // go back to people. The count is read from the seat after it was set.
    seat->SetBot(seat->IsBot() && i < Players() && bots < most);
    bots += seat->IsBot();
  }
  // A second pass is needed because the number of bots is final only after the first.
  int number = 0;
  for (int i = 0; i < int(seats.size()); ++i) {
    auto& seat = seats[size_t(i)];
    // A bot can always be switched back. Another may be added while there are fewer than two, even
    // if the number of players is too small for it: OnBot then raises that number.
    seat->AllowBot(i > 0 && (seat->IsBot() || bots < kBots));
    // The running number includes this seat, so the first bot gets 1 and the second 2.
    seat->ShowName(number += seat->IsBot());
  }
}

void PassNPlayUiScript::ColorSelectionClockwise() {
  // Three steps forward out of four are one step back.
  TurnColors(kColors - 1);
  ShowSeats();
}

// The seat takes the next colour, and whoever had it gets the old one.
void PassNPlayUiScript::OnColor(size_t seat) {
  // Two players turn together, since swapping with a hidden seat would end their lying opposite
  // each other.
  if (Players() == 2) {
    TurnColors(1);
  } else {
    Colors colors = ChosenColors();
    // From 0, 1, 2, 3 a tap on the first seat makes 1, 0, 2, 3. The search can't fail, because the
    // four seats hold four different colours.
    std::swap(colors[seat], *std::ranges::find(colors, After(colors[seat], 1)));
    Keep(colors);
  }
  ShowSeats();
}

void PassNPlayUiScript::SetTokens(int count) {
  tokens = count;
  tokenCount->Set(std::to_string(count));
}

void PassNPlayUiScript::OnClickPlay() {
  btnPlay->SetUsable(false);
  MatchOrder order{.type = EGameType::PASSNPLAY, .mode = Mode(), .players = Players()};
  // By the quick rules the order keeps its own default.
  if (Mode() == EModeType::CLASSIC) order.tokens = tokens;
  for (int i = 0; i < Players(); ++i) order.seats.push_back(seats[size_t(i)]->Seat());
  // Set while the player's seat is known to be the first. The sort below leaves it there, as its
  // distance to itself is 0: the colours 2, 1, 3 have the distances 0, 3, 1 and end up as 2, 3, 1.
  order.seats[0]._userId = ThePlayer().UserId();
  // The turn goes around the board, beginning with the player.
  std::ranges::sort(order.seats, {},
                    [first = order.seats[0].color](auto& seat) { return StepsTo(first, seat.color); });
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_type, "pass_and_play");
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::mode_status,
      fmt::format("pnp_{}_start_b{}", Mode() == EModeType::QUICK ? "quick" : "classic",
                  City::GetBankLevel()));
  order.Begin();
}
