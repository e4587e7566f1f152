/*
 * Sets up a match of two to four people and bots on one device. Number of players, mode and first
 * colour live in the device's store, not in fields: a toggle writes its value, and ShowSeats draws
 * the seats anew from what is stored. Which seats are bots is kept by the seats themselves, and
 * ShowBots holds them to the limits. OnClickPlay reads both to build the order.
 */
#include "menu/PassNPlayUiScript.h"

#include <algorithm>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/AppManager.h"
#include "app/PreferenceKeys.h"
#include "city/City.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "lobby/GameModeInfoScreenScript.h"
#include "match/SavedMatches.h"
#include "match/setup/MatchOrder.h"
#include "menu/MenuTap.h"
#include "menu/PlayerNameEditScript.h"
#include "net/PlayerProfile.h"

COMPONENT(PassNPlayUiScript);

namespace {

constexpr int kColors = 4;
constexpr int kPeople = 2;  // at least
constexpr int kBots = 2;    // at most

int Stored(EKey key) {
  return Of<Device>().Protected().GetInt(NameOf(key));
}
int Players() {
  // Whatever is stored, the result can be used as a number of seats: 0 becomes 2, and 7 becomes 4.
  return std::clamp(Stored(EKey::PNP_DEFAULT_NO_PLAYER), 2, 4);
}
EModeType Mode() {
  // Any stored value other than QUICK counts as classic.
  return Stored(EKey::PNP_DEFAULT_MODE) == int(EModeType::QUICK) ? EModeType::QUICK : EModeType::CLASSIC;
}
int FirstColor() {
  return std::clamp(Stored(EKey::PNP_DEFAULT_COLOR), 0, kColors - 1);
}

}  // namespace

void PassNPlayUiScript::OnCreate() {
  auto choose = [this](Ref<Toggle>& toggle, EKey key, int value) {
    toggle->onChange += {this, [this, key, value](bool on) {
                           // Only the toggle that comes on stores its value; one that goes off has
                           // nothing to say.
                           if (!on) return;
                           Of<Device>().Protected().Set(NameOf(key), value);
                           ShowSeats();
                         }};
  };
  choose(tgl2p, EKey::PNP_DEFAULT_NO_PLAYER, 2);
  choose(tgl3p, EKey::PNP_DEFAULT_NO_PLAYER, 3);
  choose(tgl4p, EKey::PNP_DEFAULT_NO_PLAYER, 4);
  choose(tglClassic, EKey::PNP_DEFAULT_MODE, int(EModeType::CLASSIC));
  choose(tglQuick, EKey::PNP_DEFAULT_MODE, int(EModeType::QUICK));
  for (auto& seat : seats) seat->onBot += Handler(this, &PassNPlayUiScript::OnBot);
  ResetColor->onClick += Handler(this, &PassNPlayUiScript::ColorSelectionClockwise);
  btnPlay->onClick += Handler(this, &PassNPlayUiScript::OnClickPlay);
  btnLoadSaveGame->onClick += {this, [] { OpenMenuScreen(EMenuScreens::LOAD_SAVED_GAME); }};
  btnPlayOn->onClick += {this, [this] {
                           // Unusable at once, so a second tap can't begin a second match.
                           btnPlayOn->SetUsable(false);
                           MatchOrder{.isLastSaved = true}.Begin();
                         }};
  gameModeInfoBtn->onClick += {this, [] { GameModeInfoScreenScript::Open(Mode()); }};
}

void PassNPlayUiScript::OnEnable() {
  // Set silently, because the handlers from OnCreate would store the values again and redraw the
  // seats for each toggle.
  tgl2p->SetOnSilently(Players() == 2);
  tgl3p->SetOnSilently(Players() == 3);
  tgl4p->SetOnSilently(Players() == 4);
  tglClassic->SetOnSilently(Mode() == EModeType::CLASSIC);
  tglQuick->SetOnSilently(Mode() == EModeType::QUICK);
  btnPlayOn->Object().SetShown(!SavedMatches::Load().savedGameDatas.empty());
  ShowSeats();
  Of<Tweens>().Kill(*colorHolderNew, true);  // it turns when the colours do
}

// The first seat's colour lies at the lower left, as on the board.
void PassNPlayUiScript::ShowSeats() {
  // A quarter turn for each colour: first colour 0 gives 90 degrees, 2 gives 270, and 3 wraps
  // round to 0.
  TurnTo(*colorHolderNew, float(90 * ((FirstColor() + 1) % kColors)), 0.3).With(Ease::OutBack);
  for (int i = 0; i < int(seats.size()); ++i) {
    auto& seat = seats[size_t(i)];
    seat->Object().SetShown(i < Players());
    // Colours wrap round as well: with first colour 3, a seat at place 2 gets (3 + 2) % 4 = 1.
    seat->SetupEditNameScreen(i, EColor((FirstColor() + SeatPlace(i, Players())) % kColors));
  }
  ShowBots();
}

// Who gives one seat more to the computer gets a place more for people.
void PassNPlayUiScript::OnBot() {
  auto bots = int(std::ranges::count_if(seats, [](auto& seat) { return seat->IsBot(); }));
  // One bot among two players makes 1 + 2 > 2, so the toggle for three comes on; two bots among
  // three lead to four. The toggle's handler stores the number and comes back to ShowBots through
  // ShowSeats.
  if (bots + kPeople <= Players()) return ShowBots();
  (bots == 1 ? tgl3p : tgl4p)->SetOn(true);
}

// The first seat is the player's own.
void PassNPlayUiScript::ShowBots() {
  // Two, three or four players leave room for 0, 1 or 2 bots. Earlier seats keep theirs: going
  // from four players to three with bots in seats 1 and 2, only seat 1 stays one.
  int most = Players() - kPeople, bots = 0;
  for (int i = 1; i < int(seats.size()); ++i) {
    auto& seat = seats[size_t(i)];
    seat->SetBot(seat->IsBot() && i < Players() && bots < most);
    bots += seat->IsBot();
  }
  // A second pass, since it needs the final number of bots. A seat that is a bot may always be
  // switched back. Bots are numbered in seat order: with bots in seats 1 and 3, the seats get 0,
  // 1, 1, 2.
  int number = 0;
  for (int i = 0; i < int(seats.size()); ++i) {
    auto& seat = seats[size_t(i)];
    seat->AllowBot(i > 0 && (seat->IsBot() || bots < kBots));
    seat->ShowName(number += seat->IsBot());
  }
}

void PassNPlayUiScript::ColorSelectionClockwise() {
  // One step back in the order of colours: 2 becomes 1, and 0 becomes 3. Adding kColors first
  // keeps the remainder from being negative.
  Of<Device>().Protected().Set(NameOf(EKey::PNP_DEFAULT_COLOR), (FirstColor() + kColors - 1) % kColors);
  ShowSeats();
  for (auto& seat : seats) PunchScale(seat->Object(), 0.05f, 0.3);
}

void PassNPlayUiScript::OnClickPlay() {
  btnPlay->SetUsable(false);
  MatchOrder order{.type = EGameType::PASSNPLAY, .mode = Mode(), .players = Players()};
  // Hidden seats stay out of the order. There are at least two players, so seats[0] below exists.
  for (int i = 0; i < Players(); ++i) order.seats.push_back(seats[size_t(i)]->Seat());
  order.seats[0]._userId = AppManager::Instance()->playerProfile->UserId();
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::mode_type, "pass_and_play");
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::mode_status,
      fmt::format("pnp_{}_start_b{}", Mode() == EModeType::QUICK ? "quick" : "classic",
                  City::GetBankLevel()));
  order.Begin();
}
