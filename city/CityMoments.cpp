/*
 * Compares what the player has already watched, kept in seen, with their present progress, and so
 * decides which scenes the map still owes them. Recall must fill seen first: while its player is
 * empty, nothing is reported as due. When a scene has ended, its closing method moves the matching
 * mark forward and Keep writes the whole record to the device.
 */
#include "city/CityMoments.h"

#include <algorithm>

#include "app/FtueFSM.h"
#include "app/OfPlayer.h"
#include "city/City.h"
#include "city/MapAPIController.h"
#include "engine/Device.h"
#include "net/PlayerProfile.h"

namespace {

constexpr const char* kSeen = "CityMoments";

// None before a login has brought it.
const MapUserData* Progress() {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  return progress ? &*progress : nullptr;
}

}  // namespace

void CityMoments::Recall() {
  auto progress = Progress();
  // The bank has to be there too, because the starting marks below depend on HasBank. A filled
  // player means that this has run already.
  if (!progress || !OfPlayer<PlayersCity>().bankData || !seen.player.empty()) return;
  std::string player = ThePlayer().UserId();
  Seen kept;
  // A record left by another player on the same device is not taken over.
  if (ReadJson(Of<Device>().Protected().GetText(kSeen), kept) && kept.player == player) {
    seen = kept;
    return;
  }
  // Before there is a bank no plot is cleared.
  int current = progress->curBusinessSequence;
  // With business 5 current and a bank, the marks are 4 revealed and 5 cleared, so neither scene
  // is due. Without a bank 4 is cleared, which leaves plot 5 to be cleared later.
  seen = {player, current - 1, City::HasBank() ? current : current - 1, progress->curCitySequence};
  Keep();
}

void CityMoments::Keep() {
  Of<Device>().Protected().Set(kSeen, ToJson(seen));
}

bool CityMoments::needToDisplayRevealAnimation() const {
  auto progress = Progress();
  // When the current business goes from 5 to 6 with 4 revealed, 4 < 5 makes business 5 due.
  // Revealed() jumps to the latest, so several finished meanwhile lead to one reveal.
  return progress && !seen.player.empty() && seen.revealed < progress->curBusinessSequence - 1;
}

bool CityMoments::needToDisplayAnimationForNewCity() const {
  auto map = MapAPIController::Instance();
  auto city = map->CurCityData();
  // The one before it may still be celebrated, and the last one may stand already.
  bool isShown = city && city == map->CurOpenedCityData() && !map->areAllBusinessesFinished();
  return isShown && !seen.player.empty() && seen.introduced < city->sequence;
}

int CityMoments::needToClearGroundForBusinessSequence() const {
  auto progress = Progress();
  if (!progress || seen.player.empty() || MapAPIController::Instance()->areAllBusinessesFinished()) return -1;
  // Who came from a match may have begun to build without having been on the map.
  auto business = progress->FindBusinessUserData(progress->curBusinessSequence);
  if (business && business->IsUpgradeStarted()) return -1;
  return seen.cleared < progress->curBusinessSequence ? progress->curBusinessSequence : -1;
}

bool CityMoments::needToGreet() const {
  return !seen.player.empty() && !seen.greeted && FtueFSM::IsCurrentState(eFTUEState::BuildBankState);
}

int CityMoments::SeenBusiness() const {
  auto progress = Progress();
  // The comparison counts as 1 while a plot waits to be cleared: with business 6 current that
  // gives 5, afterwards 6.
  return progress ? progress->curBusinessSequence - (needToClearGroundForBusinessSequence() != -1) : 0;
}

const BusinessData* CityMoments::ShownBusiness() const {
  auto map = MapAPIController::Instance();
  // A due reveal implies that Progress() is not null.
  return needToDisplayRevealAnimation() ? map->GetBusinessData(Progress()->curBusinessSequence - 1)
                                        : map->CurBusinessData();
}

void CityMoments::Revealed() {
  if (auto progress = Progress()) seen.revealed = progress->curBusinessSequence - 1;
  Keep();
}

void CityMoments::Introduced() {
  if (auto city = MapAPIController::Instance()->CurCityData()) seen.introduced = city->sequence;
  Keep();
}

void CityMoments::Cleared() {
  if (auto progress = Progress()) seen.cleared = progress->curBusinessSequence;
  Keep();
}

void CityMoments::Greeted() {
  seen.greeted = true;
  Keep();
}
