#include "city/BusinessController.h"

#include <algorithm>

#include "app/OfPlayer.h"
#include "app/SoundManager.h"
#include "base/Text.h"
#include "city/CityNames.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "tutorial/BuildingTutorial.h"

namespace {

constexpr int kSites = 3;  // pictures of a business while it grows

std::string PartFor(StructureState state, const BusinessUserData* progress) {
  if (state == StructureState::Finished) return "finished";
  if (state == StructureState::OpenForConstruction) return "plot";
  if (state != StructureState::UnderConstruction || !progress) return "ruin";
  int all = int(progress->allBuildingUserData.size()) * kTopLevel;
  return "site" + std::to_string(std::min(kSites, 1 + progress->Levels() * kSites / std::max(1, all)));
}

}  // namespace

StructureState BusinessController::StateOf(const BusinessData& business) {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  if (!progress || business.sequence > progress->curBusinessSequence) return StructureState::Unbuilt;
  if (business.sequence < progress->curBusinessSequence) return StructureState::Finished;
  auto built = progress->FindBusinessUserData(business.sequence);
  if (!built || !built->IsUpgradeStarted()) return StructureState::OpenForConstruction;
  return built->IsAllUpgradeDone() ? StructureState::Finished : StructureState::UnderConstruction;
}

void BusinessController::Init(const BusinessData& business) {
  auto progress = OfPlayer<PlayersCity>().mapUserData->FindBusinessUserData(business.sequence);
  state = StateOf(business);
  ShowOnly(PartFor(state, progress));
  if (state == StructureState::Unbuilt) return;
  SceneObject& sign = PutSign();
  sign.FindBelow("boardTitle")->Get<Text>()->Set(NameOf(business));
  if (state == StructureState::UnderConstruction) SayProgress(sign, *progress);
}

// How many of its buildings are finished.
void BusinessController::SayProgress(SceneObject& sign, const BusinessUserData& business) {
  auto& buildings = business.allBuildingUserData;
  auto done = std::ranges::count_if(buildings, [](auto& b) { return b.curLevel >= kTopLevel; });
  SceneObject& progress = *sign.FindBelow("progress");
  progress.Show();
  progress.GetBelow<Text>()->Set(Fill("{0}/{1}", done, buildings.size()));
  progress.FindBelow("filling")->Get<Image>()->SetFill(float(done) / float(buildings.size()));
}

void BusinessController::OnClickStructure() {
  if (state != StructureState::UnderConstruction && state != StructureState::OpenForConstruction) return;
  if (state == StructureState::OpenForConstruction)
    BuildingTutorial::Passed(FTUE_PARAMETERS::ftue_tap_business_area);
  LoadScene();
}

void BusinessController::LoadScene() {
  if (!BuildingTutorial::HasConnection()) return;
  MapDownloadController::Instance()->LoadBusinessScene();
  auto sounds = SoundManager::Instance();
  sounds->StopBackgroundMusic();
  sounds->StopSfxSound(EAudioSource::AUDIO_SOURCE_SFX);
}
