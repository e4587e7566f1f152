/*
 * Lets the player set up a match against the computer, with the device's protected storage as the
 * single home of the choices. The toggles and the level button write there; Players, Mode, Level
 * and OwnColor read it back and force it into a valid range. Both the preview and Play go through
 * these readers, so the match starts with what the board shows.
 */
#include "lobby/vsComputerUiScript.h"

#include <algorithm>

#include "app/ItemArt.h"
#include "app/PlayerPictures.h"
#include "app/PreferenceKeys.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "lobby/GameModeInfoScreenScript.h"
#include "lobby/StoredChoice.h"
#include "match/setup/MatchOrder.h"

COMPONENT(vsComputerUiScript);

namespace {

constexpr int kColors = 4;
constexpr const char* kLevel = "ComputerLevel";
constexpr const char* kLevels[] = {"pass.easy", "pass.medium", "pass.hard"};  // by EAIMode

int Players() {
  // Any stored value other than 4 means two players.
  return StoredChoice(EKey::COMPUTER_DEFAULT_NO_PLAYER) == 4 ? 4 : 2;
}
EModeType Mode() {
  return StoredMode(EKey::COMPUTER_DEFAULT_MODE);
}
EAIMode Level() {
  // The clamp keeps a stored number usable as an index into kLevels.
  return EAIMode(std::clamp(Of<Device>().Protected().GetInt(kLevel), 0, int(std::size(kLevels)) - 1));
}
int OwnColor() {
  return std::clamp(StoredChoice(EKey::COMPUTER_DEFAULT_COLOR), 0, kColors - 1);
}

}  // namespace

void vsComputerUiScript::OnCreate() {
  auto choose = [this](Ref<Toggle>& toggle, EKey key, int value) {
    Chooses(*toggle, key, value, Handler(this, &vsComputerUiScript::ShowSeats));
  };
  choose(tgl2p, EKey::COMPUTER_DEFAULT_NO_PLAYER, 2);
  choose(tgl4p, EKey::COMPUTER_DEFAULT_NO_PLAYER, 4);
  choose(tglClassic, EKey::COMPUTER_DEFAULT_MODE, int(EModeType::CLASSIC));
  choose(tglQuick, EKey::COMPUTER_DEFAULT_MODE, int(EModeType::QUICK));
  for (int color = 0; color < int(tglcolor.size()); ++color)
    choose(tglcolor[size_t(color)], EKey::COMPUTER_DEFAULT_COLOR, color);
  btnLevel->onClick += {this, [this] {
                          // With three levels, 0 leads to 1, 1 to 2, and 2 to (2 + 1) % 3 = 0.
                          Of<Device>().Protected().Set(kLevel, (int(Level()) + 1) % int(std::size(kLevels)));
                          ShowLevel();
                          PunchScale(levelText->Object(), 0.2f, 0.3, 2);
                        }};
  btnPlay->onClick += Handler(this, &vsComputerUiScript::Play);
  gameModeInfoBtn->onClick += {this, [] { GameModeInfoScreenScript::Open(Mode()); }};
}

void vsComputerUiScript::OnEnable() {
  // Set silently, because showing a stored choice must not run the handlers that store it.
  tgl2p->SetOnSilently(Players() == 2);
  tgl4p->SetOnSilently(Players() == 4);
  tglClassic->SetOnSilently(Mode() == EModeType::CLASSIC);
  tglQuick->SetOnSilently(Mode() == EModeType::QUICK);
  for (int i = 0; i < int(tglcolor.size()); ++i) tglcolor[size_t(i)]->SetOnSilently(i == OwnColor());
  SetPlayerProfilePic(*profile);
  ShowLevel();
  ShowSeats();
  // Has to come after ShowSeats, which starts the turn that is cut short here.
  Of<Tweens>().Kill(*board, true);  // it turns when the colour does
}

// The own colour lies at the lower left, and the board turns with it.
void vsComputerUiScript::ShowSeats() {
  // Colour 0 turns the board by 90 degrees, colour 2 by 270, and colour 3 by (3 + 1) % 4 = 0.
  TurnTo(*board, float(90 * ((OwnColor() + 1) % kColors)), 0.3).With(Ease::OutBack);
  for (int place = 0; place < int(seats.size()); ++place) {
    auto& seat = seats[size_t(place)];
    seat->SetArt("ui/seat-" + ArtNameOf(EColor((OwnColor() + place) % kColors)));
    // Two players sit opposite each other: only places 0 and 2 are shown, so own colour 1 faces
    // colour 3.
    seat->Object().SetShown(Players() == kColors || place % 2 == 0);
  }
}

void vsComputerUiScript::ShowLevel() {
  levelText->SetTerm(kLevels[int(Level())]);
}

void vsComputerUiScript::Play() {
  // Locked before the match begins, so a second tap can't begin another.
  btnPlay->SetUsable(false);
  MatchOrder{.type = EGameType::COMPUTER,
             .mode = Mode(),
             .players = Players(),
             .computer = Level(),
             .color = EColor(OwnColor())}
      .Begin();
}
