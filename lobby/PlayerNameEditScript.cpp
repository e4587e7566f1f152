/*
 * Edits one seat of a local match and hands it over as PlayerJoinedData. SetupEditNameScreen has
 * to come first, because it sets the seat that the stored name is looked up by; ShowName then
 * fills the field for a person or a bot. Seat finishes an edit still under way before it reads the
 * field. Typed names live in the device's protected store, one key for each seat.
 */
#include "lobby/PlayerNameEditScript.h"

#include <utility>

#include "app/ItemArt.h"
#include "app/LocalizationManager.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/PreferenceKeys.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/motion/Tween.h"
#include "engine/template/Templates.h"
#include "match/PlayerJoinedData.h"

COMPONENT(PlayerNameEditScript);

namespace {

// Counts on from the first seat's key, so seat 2 gets the key two after OFFLINE_PLAYER_1. The keys
// of the seats must stay consecutive in EKey.
std::string KeyOf(int seat) {
  return NameOf(EKey(int(EKey::OFFLINE_PLAYER_1) + seat));
}

// Seats count from 0 but are shown from 1: seat 1 puts "2" in the place of {0}. Each translation
// needs that placeholder.
std::string NameOfSeat(int seat) {
  std::string name = LocalizationManager::Instance()->GetTerm("pass.player");
  return name.replace(name.find("{0}"), 3, std::to_string(seat + 1));
}

}  // namespace

void PlayerNameEditScript::OnCreate() {
  inpPlayerName->onEnd += {this, [this](const std::string&) { EditPlayerName(); }};
  BotLevelSelection[size_t(EAIMode::EASY)]->SetOnSilently(true);
  ColorSelection->onClick += {this, [this] { onColor(); }};
  toggleBot->onChange += {this, [this](bool) { onBot(); }};
}

void PlayerNameEditScript::SetupEditNameScreen(int newSeat, EColor newColor) {
  seat = newSeat;
  // exchange returns the former colour, so the panel bounces when the colour really changes and
  // not when the same one is set again.
  if (std::exchange(color, newColor) != newColor) PunchScale(Object(), 0.05f, 0.3);
  panel->SetArt("ui/seat-" + ArtNameOf(color));
  token->SetArt("tokens/" + ArtNameOf(color));
  // The first seat is the player's own.
  own->SetShown(seat == 0);
  if (seat == 0) SetPlayerProfilePic(*profile);
}

void PlayerNameEditScript::ShowName(int botNumber) {
  inpPlayerName->Object().SetShown(!IsBot());
  BotLevelSelection[0]->Object().Parent()->SetShown(IsBot());
  inpPlayerName->SetValue(IsBot() ? "BOT " + std::to_string(botNumber) : GetDefaultPlayerName());
}

std::string PlayerNameEditScript::GetDefaultPlayerName() const {
  std::string name = Of<Device>().Protected().GetText(KeyOf(seat));
  return name.empty() || PlayerNameUtils::IsForbidden(name) ? NameOfSeat(seat) : name;
}

// A name that is left empty is the one from before again. One that nobody has typed isn't kept: it follows
// the language.
void PlayerNameEditScript::EditPlayerName() {
  if (IsBot()) return;
  std::string name(Trim(inpPlayerName->Value()));
  // An untouched default is stored as an empty text, which GetDefaultPlayerName reads as "no name"
  // and replaces with the term in the current language.
  if (!name.empty()) Of<Device>().Protected().Set(KeyOf(seat), name == NameOfSeat(seat) ? "" : name);
  inpPlayerName->SetValue(GetDefaultPlayerName());
}

PlayerJoinedData PlayerNameEditScript::Seat() {
  EditPlayerName();
  PlayerJoinedData data;
  data.name = inpPlayerName->Value();
  data.color = color;
  data.isBot = IsBot();
  // A person skips the loop, and aiMode keeps its default. For a bot, the index of the toggle that
  // is on becomes the EAIMode, so the toggles must stand in the order of that enum.
  for (size_t level = 0; data.isBot && level < BotLevelSelection.size(); ++level)
    if (BotLevelSelection[level]->IsOn()) data.aiMode = EAIMode(level);
  return data;
}
