/*
 * Tells which tutorial step the player is in, from two stored levels and, for the first chest,
 * from the state of the chest slots at that moment.
 */
#include "tutorial/FtueFSM.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "chests/ChestSlots.h"
#include "net/PlayerProfile.h"
#include "tutorial/TutorialProgress.h"

namespace {

// A player's first chest waits for them. While it hatches they are free.
bool IsFirstChestDue() {
  if (ThePlayer().gachaFTUECompletionState != "false" || !IsIn(EScene::Menu)) return false;
  auto& slots = OfPlayer<ChestSlots>();
  using enum GACHA::ChestState;
  // A single hatching chest gives false, whatever the other slots hold.
  return slots.GetHachingChestCount() == 0 && std::ranges::any_of(slots.told.SS.S, [&](auto& chest) {
           auto state = slots.StateOf(chest);
           return state == LOCKED || state == READY;
         });
}

}  // namespace

eFTUEState FtueFSM::CurrentState() {
  // The further of the two levels counts: 3 on one side and 4 on the other give 4.
  return eFTUEState(std::max(OfPlayer<TutorialProgress>().ftueLevel, ThePlayer().ftueLevel));
}

bool FtueFSM::IsCurrentState(eFTUEState state) {
  return state == eFTUEState::GachaChestFTUEState ? IsFirstChestDue() : CurrentState() == state;
}
