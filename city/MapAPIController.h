#pragma once

#include <functional>
#include <optional>
#include <string>

#include "city/PlayersCity.h"
#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"

struct CRestErrorResponse;

// The map of all cities, and what the city game asks of the server. What is built there lies in
// `OfPlayer<PlayersCity>()`; a request's `then` runs once that is up to date, and never after a failure.
class MapAPIController : public WholeRun<MapAPIController> {
 public:
  // Everything of a player who has just come.
  void FetchPlayersCity();
  void FetchMapData();  // a newer map, if there is one; once a run
  void FetchMapUserData(std::function<void()> then = {}, std::function<void()> failed = {});
  void FetchAllSpecialBusinessData(std::function<void()> then = {}, std::function<void()> failed = {});
  // The bricks for these are gone at once, and back if the server refuses. Where its answer is lost, or the
  // player's other phone was quicker, their city tells whether it was built.
  void UpgradeBuidlingAPI(const BuildingUserData& building, std::function<void()> then = {},
                          std::function<void()> refused = {});
  void BuildSpeicalBusinessAPI(SpecialBusinessType type, std::function<void()> then = {},
                               std::function<void()> refused = {});
  Event<> onBuildings, onUpdateBankData;  // the server has told of them

  const ::MapData& MapData() const { return mapData; }
  int maxCitySequence = 0, maxBusinessSequence = 0;  // the last business of the map, and its city

  // Where the player builds now; the last place of the map once all is finished. Null before it is known.
  bool areAllBusinessesFinished() const;
  const CityData* CurCityData() const;
  const BusinessData* CurBusinessData() const;
  const BusinessUserData* GetCurOrMaxBusinessUserData() const;
  // What `SaveCurrentlyOpenedData` was told last.
  const CityData* CurOpenedCityData() const;
  const BusinessData* CurOpenedBusinessData() const;
  // How far that business is; one that the player has left behind is finished.
  BusinessUserData CurOpenedBusinessUserData() const;
  void SaveCurrentlyOpenedData(const BusinessData* business);

  const CityData* GetCityData(int sequence) const;
  const BusinessData* GetBusinessData(int businessSequence) const;
  const CityData* GetCityOf(const BusinessData& business) const;

 private:
  void OnInstance() override;
  void OnStart() override;
  void FetchAgain(const CRestErrorResponse& reply);
  void SetMapData(::MapData newer);
  void TakeReward(const UpgradeBuildingResponse& built);
  using Fetch = void (MapAPIController::*)(std::function<void()> then, std::function<void()> failed);
  void FindOut(Fetch fetch, const std::string& held, std::function<bool()> isBuilt,
               std::function<void()> then, std::function<void()> refused);

  ::MapData mapData;
  int openedCitySequence = 0, openedBusinessSequence = 0;  // which stay on the screen when the player changes
  bool isFetchedMapData = false;
};
