/*
 * Keeps the map of cities and brings the player's progress from the server into
 * OfPlayer<PlayersCity>(). Each new player starts a round of requests for the map, the buildings
 * and the special businesses; a lost answer to one of the last two starts the round again.
 * Building holds the bricks in the Purse before the request goes out, and where the outcome is
 * unclear, FindOut fetches the city and lets it decide. The getters join map and progress by
 * sequence numbers. Their pointers lead into data that a later answer replaces, so don't keep them
 * across a request.
 */
#include "city/MapAPIController.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/Scenes.h"
#include "app/ToastManager.h"
#include "base/Files.h"
#include "base/Text.h"
#include "city/AreaReward.h"
#include "city/City.h"
#include "city/CityMoments.h"
#include "city/MapDownloadController.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/core/Scenes.h"
#include "engine/template/Templates.h"
#include "menu/InsufficientPopups.h"
#include "net/Purse.h"
#include "net/RestAPI.h"

COMPONENT(MapAPIController);

namespace {

constexpr const char* kStoredMap = "MapData";

// Null if no entry has that sequence, and the first one if several do. The pointer leads into the
// vector and is good only while that stays unchanged.
template <class T>
const T* FindSequence(const std::vector<T>& all, int sequence) {
  auto found = std::ranges::find(all, sequence, &T::sequence);
  return found == all.end() ? nullptr : &*found;
}

}  // namespace

void MapAPIController::OnInstance() {
  if (auto text = Files::Read(Engine::Folder() + "/assets/config/citymap.json")) {
    MapDataParent builtIn;
    if (ReadJson(*text, builtIn) && builtIn.data) mapData = std::move(*builtIn.data);
  }
  // One that the server sent before is newer than ours, unless the app itself was updated since.
  ::MapData stored;
  std::string kept = Of<Device>().Protected().GetText(kStoredMap);
  // An equal version doesn't win: with 12 built in and 12 kept, the built-in map stays. So it does
  // when the kept text can't be read.
  if (!kept.empty() && ReadJson(kept, stored) && stored.version > mapData.version)
    mapData = std::move(stored);
  // The parameter is a value of its own, so the map can be moved out and back in. The call is
  // needed even without a stored map, because it counts the maxima.
  SetMapData(std::move(mapData));
}

// Ends the life of each pointer into the old map. The maxima are searched for, not taken from the
// last entries, so the order in the file doesn't matter: city 1 with businesses 1 to 4 and city 2
// with 5 to 8 give business 8 and city 2.
void MapAPIController::SetMapData(::MapData newer) {
  mapData = std::move(newer);
  maxCitySequence = maxBusinessSequence = 0;
  for (auto& city : mapData.cities)
    for (auto& business : city.businesses)
      if (business.sequence > maxBusinessSequence) {
        maxBusinessSequence = business.sequence;
        maxCitySequence = city.sequence;
      }
}

void MapAPIController::OnStart() {
  LoginManager::Instance()->onPlayer += Handler(this, &MapAPIController::FetchPlayersCity);
  // At home nothing is kept from the player.
  Of<Scenes>().onChanged += {this, [](const std::string&, const std::string& to) {
                               if (to == NameOf(EScene::Menu)) CountAreaReward();
                             }};
}

// The answers may come in any order. Only the assets wait, namely for the buildings, since the
// player's progress decides which city has to be loaded.
void MapAPIController::FetchPlayersCity() {
  FetchMapData();  // at the start there may have been no server to ask
  FetchMapUserData([] { MapDownloadController::Instance()->DownloadAllMapAssets(); });
  FetchAllSpecialBusinessData();
}

// What failed tells nothing of the city. It may have changed all the same: a bank stands there, and the
// player sees its plot.
void MapAPIController::FetchAgain(const CRestErrorResponse& reply) {
  constexpr double kLooksAgain = 5;
  // The requests of a round may fail together. Dropping the call that is already planned leaves
  // one new round instead of one for each failure.
  CancelCalls(&MapAPIController::FetchPlayersCity);
  if (IsLost(reply)) CallLater(kLooksAgain, &MapAPIController::FetchPlayersCity);
}

void MapAPIController::FetchMapData() {
  if (isFetchedMapData) return;
  auto answered = [this](const CRestResponse& reply) {
    // Set by the answer and not when asking, so a request that was lost is made again with the
    // next round.
    isFetchedMapData = true;
    auto sent = reply.As<::MapData>();
    // A map without cities is turned down whatever its version, as it would leave the player no
    // place to build.
    if (sent.version <= mapData.version || sent.cities.empty()) return;
    // Has to come before the move, which takes the contents out of `sent`.
    Of<Device>().Protected().Set(kStoredMap, ToJson(sent));
    SetMapData(std::move(sent));
  };
  // It has none that is newer, or knows less than we do.
  auto refused = [this](const CRestErrorResponse& reply) {
    isFetchedMapData = reply.Status == 404 || reply.Status == 400;
  };
  RestAPI::Call(MapPaths::FETCH_MAP_DATA_API, "POST", MapVersion{std::to_string(mapData.version)},
                {this, answered}, {this, refused});
}

// Either `then` or `failed` runs for an answer, and one that can't be read counts as a failure.
// The old progress stays in place until a readable answer has come.
void MapAPIController::FetchMapUserData(std::function<void()> then, std::function<void()> failed) {
  auto refused = [this, failed](const CRestErrorResponse& reply) {
    FetchAgain(reply);
    if (failed) failed();
  };
  auto answered = [this, then, refused](const CRestResponse& reply) {
    MapUserDataParent sent;
    if (!ReadJson(reply.Data, sent) || !sent.data) return refused({});
    // Code behind this can rely on levels from 0 to kTopLevel: a -1 becomes 0.
    for (auto& business : sent.data->allBusinessUserData)
      for (auto& building : business.allBuildingUserData)
        building.curLevel = std::clamp(building.curLevel, 0, kTopLevel);
    // Replaces the progress as a whole, so pointers to its businesses and buildings end here.
    // `then` runs before the event: whoever asked acts on the new city before the other listeners
    // hear of it.
    OfPlayer<PlayersCity>().mapUserData = std::move(sent.data);
    OfPlayer<CityMoments>().Recall();
    if (then) then();
    onBuildings();
  };
  RestAPI::Call(MapPaths::FETCH_MAP_USER_DATA_API, "GET", {this, answered}, {this, refused});
}

void MapAPIController::FetchAllSpecialBusinessData(std::function<void()> then, std::function<void()> failed) {
  auto refused = [this, failed](const CRestErrorResponse& reply) {
    FetchAgain(reply);
    if (failed) failed();
  };
  auto answered = [this, then, refused](const CRestResponse& reply) {
    AllSpecialBusinessDataParent sent;
    if (!ReadJson(reply.Data, sent) || !sent.data) return refused({});
    auto& city = OfPlayer<PlayersCity>();
    city.bankData = std::move(sent.data->bankData);
    // A player may have no bank yet. For one that stands, a damage of 130 becomes 100 and a shield
    // of -1 becomes 0.
    if (auto& bank = city.bankData) {
      bank->damagePercentage = std::clamp(bank->damagePercentage, 0, 100);
      bank->currentShield = std::max(0, bank->currentShield);
    }
    city.shipData = std::move(sent.data->shipData);
    OfPlayer<ReportedBank>().level = City::GetBankLevel();
    OfPlayer<CityMoments>().Recall();
    if (then) then();
    onUpdateBankData();
  };
  RestAPI::Call(MapPaths::FETCH_SPECIAL_BUSINESS_DATA_API, "POST", {this, answered}, {this, refused});
}

// Holds the price, sends the request and goes one of three ways. Accepted: the price is booked and
// the city fetched, with a second try if that fails. Refused: the bricks are released and the
// reason is told. Anything else leaves the outcome open, and FindOut looks at the city.
void MapAPIController::UpgradeBuidlingAPI(const BuildingUserData& building, std::function<void()> then,
                                          std::function<void()> refused) {
  // The id in the name keeps the holds of different buildings apart.
  std::string held = "upgrade " + building._id;
  Money price{.bricks = building.bricksRequired};
  Of<Purse>().Hold(held, price);
  auto accepted = [this, held, price, then, refused](const CRestResponse& reply) {
    Of<Purse>().Book(-price, held);
    TakeReward(reply.As<UpgradeBuildingResponse>());
    auto again = [this, then, refused] { FetchMapUserData(then, refused); };
    FetchMapUserData(then, again);
  };
  // `building` is copied on purpose: the caller's may lie in mapUserData, which has been replaced
  // when this runs. Seen at level 2, it counts as built if the city now says 3, and as not built
  // at 2. FindOut calls this only after a successful fetch, so the progress can be read without a
  // check.
  auto isBuilt = [this, building] {
    auto& now = *OfPlayer<PlayersCity>().mapUserData;
    auto found = now.FindBuilding(building._id);
    bool isHigher = found && found->curLevel > building.curLevel;
    // The answer that would have brought the reward is lost, so it is taken from the progress
    // instead.
    if (isHigher) TakeReward(now.lastBuilt);
    return isHigher;
  };
  auto failed = [this, held, isBuilt, then, refused](const CRestErrorResponse& reply) {
    if (!IsRefused(reply)) return FindOut(&MapAPIController::FetchMapUserData, held, isBuilt, then, refused);
    Of<Purse>().Release(held);
    if (reply.Data.find("not_enough_bricks") != reply.Data.npos)
      InsufficientPopup::Show(InsufficientCurrencyType::Bricks, popuplistForInsufficient::build);
    else
      SayWentWrong(reply);
    // `refused` is passed for both outcomes, so the caller hears of the refusal whether or not
    // this fetch succeeds.
    FetchMapUserData(refused, refused);  // something isn't as this phone believes
  };
  RestAPI::Call(Fill(MapPaths::UPGRADE_BUILDING_API, UrlEncode(building._id)), "PUT",
                BuildingSeen{building.curLevel}, {this, accepted}, {this, failed});
}

// The chest of a finished city waits until the player sees it, also while they build on.
void MapAPIController::TakeReward(const UpgradeBuildingResponse& built) {
  // Without a CID there is no chest, and the last one that was kept must not be overwritten.
  if (built.areaCompRew.CID.empty()) return;
  OfPlayer<PlayersCity>().lastUpgradeBuildingResponse = built;
  BookAreaReward();
}

// Unlike an upgrade, an accepted request books nothing itself. It goes through FindOut like a lost
// one, and the fetched city decides whether the price is due.
void MapAPIController::BuildSpeicalBusinessAPI(SpecialBusinessType type, std::function<void()> then,
                                               std::function<void()> refused) {
  constexpr const char* held = "special business";
  auto& start = TheConfig().start;
  bool isBank = type == SpecialBusinessType::Bank;
  Of<Purse>().Hold(held, {.bricks = isBank ? start.buildBankBricks : start.buildShipBricks});
  auto isBuilt = [isBank] { return isBank ? City::HasBank() : City::CanRaidIsPossible(); };
  auto findOut = [=, this] {
    FindOut(&MapAPIController::FetchAllSpecialBusinessData, held, isBuilt, then, refused);
  };
  auto failed = [=](const CRestErrorResponse& reply) {
    if (!IsRefused(reply)) return findOut();
    Of<Purse>().Release(held);
    SayWentWrong(reply);
    if (refused) refused();
  };
  // Also where it stands already: that is paid once.
  RestAPI::Call(MapPaths::BUILD_SPECIAL_BUSINESS_API, "POST",
                SpecialBusinessSlug{isBank ? "bank" : "pirate_ship"},
                {this, [findOut](const CRestResponse&) { findOut(); }}, {this, failed});
}

// The price is off the player's bricks until that is known, and then until their next balance comes.
void MapAPIController::FindOut(Fetch fetch, const std::string& held, std::function<bool()> isBuilt,
                               std::function<void()> then, std::function<void()> refused) {
  // Serves both a failed fetch and a city that shows nothing built. The bricks come back here, and
  // the profile is fetched so that the balance follows the server.
  auto isNot = [held, refused] {
    Of<Purse>().Release(held);
    LoginManager::Instance()->GetUserProfile();
    SayWentWrong({});
    if (refused) refused();
  };
  auto known = [=] {
    if (!isBuilt()) return isNot();
    Of<Purse>().ReleaseWithBalance(held);
    LoginManager::Instance()->GetUserProfile();
    if (then) then();
  };
  (this->*fetch)(known, isNot);
}

bool MapAPIController::areAllBusinessesFinished() const {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  // Progress runs one past the map at the end: with 48 as the last business, 48 is still being
  // built and 49 means finished. Unknown progress counts as not finished.
  return progress && progress->curBusinessSequence > maxBusinessSequence;
}

const CityData* MapAPIController::CurCityData() const {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  if (!progress) return nullptr;
  return GetCityData(areAllBusinessesFinished() ? maxCitySequence : progress->curCitySequence);
}

const BusinessData* MapAPIController::CurBusinessData() const {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  if (!progress) return nullptr;
  // Capped, so that a player at 49 of 48 still gets business 48 and not null.
  return GetBusinessData(std::min(progress->curBusinessSequence, maxBusinessSequence));
}

const BusinessUserData* MapAPIController::GetCurOrMaxBusinessUserData() const {
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  if (!progress) return nullptr;
  return progress->FindBusinessUserData(std::min(progress->curBusinessSequence, maxBusinessSequence));
}

const CityData* MapAPIController::CurOpenedCityData() const {
  return GetCityData(openedCitySequence);
}

const BusinessData* MapAPIController::CurOpenedBusinessData() const {
  return GetBusinessData(openedBusinessSequence);
}

// Returned by value because a finished business is made up on the spot. The server's levels are
// used only for the business being built now; for another one the buildings come from the map,
// each at kTopLevel.
BusinessUserData MapAPIController::CurOpenedBusinessUserData() const {
  auto business = CurOpenedBusinessData();
  auto& progress = OfPlayer<PlayersCity>().mapUserData;
  if (!business || !progress) return {};
  auto known = progress->FindBusinessUserData(business->sequence);
  if (known && business->sequence == progress->curBusinessSequence) return *known;
  BusinessUserData finished{business->sequence, {}};
  for (auto& building : business->buildings)
    finished.allBuildingUserData.push_back({{}, kTopLevel, building.sequence, 0});
  return finished;
}

// Keeps numbers instead of pointers, so what is opened survives a change of the map. Null sets
// both to 0, which stands for nothing opened.
void MapAPIController::SaveCurrentlyOpenedData(const BusinessData* business) {
  auto city = business ? GetCityOf(*business) : nullptr;
  openedCitySequence = city ? city->sequence : 0;
  openedBusinessSequence = business ? business->sequence : 0;
}

const CityData* MapAPIController::GetCityData(int sequence) const {
  return FindSequence(mapData.cities, sequence);
}

// Business sequences run through the whole map and don't start again in each city, so the number
// alone is enough.
const BusinessData* MapAPIController::GetBusinessData(int businessSequence) const {
  for (auto& city : mapData.cities)
    if (auto business = FindSequence(city.businesses, businessSequence)) return business;
  return nullptr;
}

// Compares sequences and not addresses, so a copy of a business finds its city too.
const CityData* MapAPIController::GetCityOf(const BusinessData& business) const {
  auto found = std::ranges::find_if(mapData.cities, [&](auto& city) {
    return FindSequence(city.businesses, business.sequence) != nullptr;
  });
  return found == mapData.cities.end() ? nullptr : &*found;
}
