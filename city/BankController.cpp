/*
 * Keeps the bank on the map in step with the player's bank data: ruin, plot or house, with its
 * sign, pig and bubble. News of the bank ends in ShowBank, which draws it all anew, while a change
 * of the purse touches only the bubble. The routines play the longer scenes, and isBeingBuilt
 * keeps ShowBank from drawing over the building scene. Init has to run first, since the other
 * methods use the sign and the bubble without asking whether they exist.
 */
#include "city/BankController.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "app/FtueFSM.h"
#include "app/NumberText.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/SoundManager.h"
#include "city/BuildingTutorial.h"
#include "city/City.h"
#include "city/CityMoments.h"
#include "city/MapAPIController.h"
#include "city/MapDownloadController.h"
#include "city/MapSceneController.h"
#include "city/MapUIScreen.h"
#include "city/raid/RaidRequests.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "net/CSocketHandler.h"
#include "net/Purse.h"

namespace {

constexpr const char* kBankTerm = "257";
constexpr int kHammerings = 2, kSecondCity = 2;
constexpr double kBursts = 1.5, kHammering = 1.5, kSpringsUp = 0.5, kIsSeen = 1.5;
constexpr double kPiggyLands = 2.5, kShieldStands = 4;

std::string Picture(const std::string& name) {
  return MapDownloadController::Instance()->CurOpenedBankKey() + "/" + name + ".png";
}

// The template is found by the name of the state: Full gives "PiggyFull". Whoever renames a state
// has to rename its template too.
std::string PiggyAs(BankState state) {
  return "Piggy" + std::string(NameOf(state));
}

}  // namespace

void BankController::Init() {
  nameSign = &PutSign();
  nameSign->FindBelow("boardTitle")->Get<Text>()->SetTerm(kBankTerm);
  sign = &PutEffect("BankSign");
  LetTap(*sign);
  // Until the bank stands, the sign with its name is seen instead; ShowHoldings swaps the two.
  sign->Hide();
  notificationIcon = &PutEffect("BankNotification");
  LetTap(*notificationIcon);
  MapAPIController::Instance()->onUpdateBankData += Handler(this, &BankController::ShowBank);
  Of<Purse>().onChange += Handler(this, &BankController::ShowNotificationIconIfBankIsInteractable);
  CSocketHandler::Instance()->SocketConnectionActions += Handler(this, &BankController::OnSocket);
  ShowBank();
}

// --- How it is ---

void BankController::Refresh() {
  MapAPIController::Instance()->FetchAllSpecialBusinessData();
}

void BankController::OnPause(bool paused) {
  if (paused) return;
  LoginManager::Instance()->GetUserProfile();  // a new day brings free energy
  RaidRequests::Instance()->GetRaidLog();      // and a while away perhaps raiders
  Refresh();
}

// Somebody may have come while there was no connection.
void BankController::OnSocket(SOCKET_STATE state) {
  if (state == SOCKET_STATE::Connected) Refresh();
}

void BankController::ShowBank() {
  // Whoever has just left may be back already, at home.
  bool isHere = OfPlayer<PlayersCity>().mapUserData && MapAPIController::Instance()->CurOpenedCityData();
  // During the building scene news is passed over here. The scene calls ShowBank itself when it is
  // done, so nothing is lost.
  if (isBeingBuilt || !isHere) return;
  // Without a bank the stored flag decides: the ruin until the ground was cleared, the plot from
  // then on.
  if (!City::HasBank()) return ShowOnly(IsDisplayedClearGroundAnimation ? "plot" : "ruin");
  ShowOnly("built");
  StandBank();
  ShowHoldings();
  SetBankState();
  // The next hour's coins come while the player looks.
  auto& data = *OfPlayer<PlayersCity>().bankData;
  // Each drawing drops the call that was planned before, so that only one is pending. With 600
  // seconds to the next coins, the refresh comes after 601. A full bank plans none.
  CancelCalls(&BankController::Refresh);
  if (data.nextCollectTime > 0 && data.SecondsUntilFull() > 0)
    CallLater(double(data.nextCollectTime) + 1, &BankController::Refresh);
}

void BankController::ShowHoldings() {
  auto& data = *OfPlayer<PlayersCity>().bankData;
  nameSign->Hide();
  sign->Show();
  sign->FindBelow("balance")->Get<Text>()->Set(NumberText(data.balance));
  // A capacity of 0 is counted as 1, so that nothing is divided by zero.
  sign->FindBelow("filling")->Get<Image>()->SetFill(float(data.balance) / float(std::max(1, data.capacity)));
}

// It grows with each business of its city.
void BankController::StandBank() {
  auto& player = OfPlayer<PlayersCity>();
  auto& data = player.bankData;
  if (!player.mapUserData || !data) return;  // they have left while it was being built
  auto map = MapAPIController::Instance();
  // The progress belongs to the current city alone. Another city that is opened shows its bank at
  // the top level.
  bool isFinished = map->areAllBusinessesFinished() || map->CurOpenedCityData() != map->CurCityData();
  int businesses = player.mapUserData->businessProgressForCurCity;
  // No business yet gives level 1, two give level 3, and kTopLevel is the limit.
  std::string level = std::to_string(isFinished ? kTopLevel : std::clamp(1 + businesses, 1, kTopLevel));
  // Damage goes before fullness, as in SetBankState, so that house and pig tell the same. A full,
  // undamaged bank of level 2 has "2-full" as its body.
  std::string look = data->damagePercentage > 0 ? "-damaged" : data->balance >= data->capacity ? "-full" : "";
  for (auto& [part, picture] : {std::pair("ground", level + "-ground"), {"body", level + look}}) {
    auto drawn = Part("built").Find(part);
    // A part that is not in the template, or has no sprite, is passed over.
    if (auto sprite = drawn ? drawn->Get<Sprite>() : nullptr) sprite->Stand(Picture(picture), {});
  }
}

void BankController::SetBankState() {
  auto& data = *OfPlayer<PlayersCity>().bankData;
  bankState = data.damagePercentage > 0       ? BankState::Damaged
              : data.balance >= data.capacity ? BankState::Full
                                              : BankState::Earning;
  // In a new city it comes later, from above.
  if (!OfPlayer<CityMoments>().needToDisplayAnimationForNewCity()) ShowPiggyBankAnimation();
  ShowNotificationIconIfBankIsInteractable();
}

void BankController::ShowPiggyBankAnimation() {
  // Each refresh comes by here. Without this the same pig would be made anew every time and its
  // animation would start over.
  if (curShowingPiggyAnimation == bankState) return;
  if (curPiggyAnimation) curPiggyAnimation->Destroy();
  curPiggyAnimation = &PutEffect(PiggyAs(bankState));
  curShowingPiggyAnimation = bankState;
  LetTap(*curPiggyAnimation);
}

// There are coins to collect, or damage that the player can pay for.
void BankController::ShowNotificationIconIfBankIsInteractable() {
  auto& data = OfPlayer<PlayersCity>().bankData;
  // Also guards the two conditions below, which read data only when this is false.
  bool isWaiting =
      !data || !data->isBuilt || isBeingBuilt || OfPlayer<CityMoments>().needToDisplayAnimationForNewCity();
  bool canRepair =
      !isWaiting && data->damagePercentage > 0 && Of<Purse>().CanPay({.coins = data->repairCoin});
  // Damaged room cannot fill up: with a capacity of 1000 and 200 lost, 800 coins are enough.
  // Collecting costs one energy, so without one there is no bubble.
  bool canCollect =
      !isWaiting && data->balance >= data->capacity - data->Lost() && Of<Purse>().CanPay({.energies = 1});
  // Newcomers are led to it.
  bool isLed = FtueFSM::CurrentState() < eFTUEState::BuildFirstBuildingComplete ||
               FtueFSM::IsCurrentState(eFTUEState::BankRepairState);
  bool wasShown = notificationIcon->IsShown();
  notificationIcon->SetShown(!isLed && (canRepair || canCollect));
  // If both are possible, the bubble asks for the repair.
  notificationIcon->FindBelow("repair")->SetShown(canRepair);
  notificationIcon->FindBelow("collect")->SetShown(!canRepair);
  // The sound belongs to the moment the bubble appears. This method runs at each change of the
  // purse, which would otherwise repeat it.
  if (!wasShown && notificationIcon->IsShown())
    SoundManager::Instance()->PlaySfxOneShot(
        EAudioSource::AUDIO_SOURCE_SFX1,
        canRepair ? EGameSfx::BANK_RESTORE_SPEECH_BUBBLE : EGameSfx::BANK_COLLECT_SPEECH_BUBBLE);
}

// --- What happens to it ---

Routine BankController::ClearGround() {
  auto map = MapSceneController::Instance();
  // Held until the routine ends, as the local goes with it.
  auto held = map->Hold();
  co_await map->LookAt(*this);
  co_await PlayGroundClearAnimation("ruin", "plot");
  // Set only after the animation, so that a scene cut short does not count as seen.
  IsDisplayedClearGroundAnimation = true;
}

Routine BankController::PlayBankBuildingAnimation() {
  auto map = MapSceneController::Instance();
  auto held = map->Hold();
  // Set before the first wait, or news of the bank that comes meanwhile would show the finished
  // house too early.
  isBeingBuilt = true;
  IsDisplayedClearGroundAnimation = true;
  co_await map->LookAt(*this);
  SceneObject &house = Part("built"), &work = PutEffect("BuildAnimation");
  // Two rounds of 1.5 seconds, so the house springs up after three.
  for (int i = 0; i < kHammerings; ++i) {
    PlaySound(EGameSfx::BUSINESS_BUILD_SFX);
    co_await Seconds(kHammering);
  }
  // Called directly, because ShowBank still turns back. The house needs its pictures before it is
  // shown.
  StandBank();
  FadeTileMaps(Part("plot"), false, kSpringsUp);
  house.Show();
  house.SetScale(0);
  ScaleTo(house, 1, kSpringsUp).With(Ease::OutBack);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::BANK_LEVEL_UP);
  SceneObject& burst = PutEffect("BuildBurst");
  burst.SetPosition({0, 1.2f});
  burst.Destroy(kBursts);
  co_await Seconds(kSpringsUp);
  work.Destroy();
  // Has to be reset before ShowBank, which would do nothing otherwise.
  isBeingBuilt = false;
  ShowBank();
  co_await Seconds(kIsSeen);
}

Routine BankController::PlayPiggyLandBankAnimation() {
  auto map = MapSceneController::Instance();
  auto held = map->Hold();
  co_await map->LookAt(*this);
  if (curPiggyAnimation) curPiggyAnimation->Destroy();
  SceneObject& flight = PutEffect("PiggyLands");
  // The flight now counts as the current pig, so that a later change of state removes it like any
  // other.
  curPiggyAnimation = &flight;
  Of<Templates>().Copy(PiggyAs(bankState), *flight.FindBelow("piggy"));
  LetTap(flight);
  co_await Seconds(kPiggyLands);
  // Noted so that ShowPiggyBankAnimation leaves the landed pig alone while the state is the same.
  curShowingPiggyAnimation = bankState;
  OfPlayer<CityMoments>().Introduced();
  // From now on there are several cities to look at.
  auto city = MapAPIController::Instance()->CurCityData();
  if (city && city->sequence == kSecondCity) MapUIScreen::Instance()->ShowMapButtonTooltipWithDelay();
  // Comes after Introduced, because the bubble stays hidden as long as CityMoments still asks for
  // the new city's scene.
  ShowNotificationIconIfBankIsInteractable();
}

Routine BankController::PlayShieldVfx() {
  auto map = MapSceneController::Instance();
  auto held = map->Hold();
  // Starts before the map has turned to the bank, and removes itself after four seconds without
  // the routine waiting for it.
  PutEffect("ShieldAnimation").Destroy(kShieldStands);
  SoundManager::Instance()->PlaySfxOneShot(EAudioSource::AUDIO_SOURCE_SFX1, EGameSfx::SHILD_ACTIVATED);
  co_await map->LookAt(*this);
}

void BankController::OnClickStructure() {
  if (!BuildingTutorial::HasConnection()) return;
  ScreenFlow::Instance()->ShowScreen(City::HasBank() ? MapScreens::BankPopUp : MapScreens::BuildBankPopup);
}
