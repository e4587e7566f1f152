/*
 * Puts cars, a helicopter, a walker and clouds on a tile layer and follows where they go or which
 * tiles are left. Lay writes a small template, loads it and copies it into the scene, with any
 * components a test needs passed in as XML. Cars are ticked by hand and advance one place per
 * tick, while the helicopter and the walker move as game time passes.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Files.h"
#include "city/tilemap/Helicopter.h"
#include "city/tilemap/MetaCItyFOW.h"
#include "city/tilemap/Vehicle.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "tests/driver/Driver.h"

using testing::ElementsAre;

namespace {

// What stands and moves on the cells of a tile layer.
class TileCity : public testing::Test {
 protected:
  // Each call copies a new City, so a test can ask for a fresh layer several times, as the loop
  // over waiting cars does.
  TileLayer& Lay(const std::string& inside = {}) {
    TestFolder folder;
    Files::Write(folder + "/City.xml", "<template name=\"City\"><world><tiles name=\"layer\" side=\"0.4\">" +
                                           inside + "</tiles></world></template>");
    return *game.In([&] {
      Of<Templates>().AddFolder(folder);
      return Of<Templates>().Copy("City", Of<Stage>().Scene())->GetBelow<TileLayer>();
    });
  }
  // Where it is painted in its next steps.
  std::vector<int> Drive(Vehicle& car, int steps, bool isHorizontal = true) {
    std::vector<int> places;
    for (int i = 0; i < steps; ++i) {
      game.In([&] { car.Tick(1); });
      places.push_back(isHorizontal ? car.Cell().x : car.Cell().y);
    }
    return places;
  }
  Vehicle Car(TileLayer& layer) { return {layer, looks, random, 0.15}; }

  Driver game{{.open = "Night"}};
  Random random{1};
  std::shared_ptr<const Tile> tile = std::make_shared<Tile>();
  // All four pictures are the same tile, since the tests look at where a car is and not at how it
  // is drawn.
  Vehicle::Looks looks{{"car", {tile, tile, tile, tile}}};
};

TEST_F(TileCity, CarsDriveToTheEndOfTheirRoadAndComeAgain) {
  TileLayer& layer = Lay();
  Vehicle there = Car(layer), back = Car(layer), parked = Car(layer);
  // The road begins at x 10, y 0 and is 8 by 5 cells, so the car runs from x 10 to 17 and comes in
  // again at 10. In this direction it keeps to row 3.
  there.SetRoad({10, 0, 0, 8, 5, 1}, true);
  EXPECT_THAT(Drive(there, 10), ElementsAre(10, 11, 12, 13, 14, 15, 16, 17, 10, 11));
  EXPECT_EQ(there.Cell().y, 3);
  back.SetRoad({10, 20, 0, 8, 5, 1}, false);
  // Two cells along from x 10 is 12. This way the car runs down to 11 and comes in again at 18, so
  // its range lies one cell further than that of the other direction.
  back.SetCurrentPos(2, 1);
  EXPECT_THAT(Drive(back, 4), ElementsAre(12, 11, 18, 17));
  // An area of 4 by 4 is not accepted, so the car's x stays 0 instead of starting at 10.
  parked.SetRoad({10, 40, 0, 4, 4, 1}, true);
  EXPECT_THAT(Drive(parked, 2), ElementsAre(0, 0)) << "that is no road";
}

TEST_F(TileCity, ACarTurnsWhereTheNextRoadBegins) {
  TileLayer& layer = Lay();
  Vehicle car = Car(layer);
  // The first road covers x 0 to 5; the second stands at x 5 and covers y 10 to 15. So the first
  // six places are read along x and the next along y, where the car joins at 13, its row on the
  // first road, and not at the second road's beginning.
  car.SetConnectedRoad({{0, 10, 0, 6, 5, 1}, {5, 10, 0, 1, 6, 1}});
  EXPECT_THAT(Drive(car, 6), ElementsAre(0, 1, 2, 3, 4, 5));
  EXPECT_THAT(Drive(car, 5, false), ElementsAre(13, 14, 15, 12, 13)) << "and then begins anew";
}

TEST_F(TileCity, ACarWaitsForWhatStandsInItsWay) {
  // The car stands at x 0 and looks 19 cells ahead: a tile at 19 stops it, one at 20 doesn't yet.
  // The tile has to lie in row 3, where the car drives.
  for (auto [ahead, waits] : {std::pair{19, true}, std::pair{20, false}}) {
    TileLayer& layer = Lay();
    Vehicle car = Car(layer);
    car.SetRoad({0, 0, 0, 40, 5, 1}, true);
    car.SetCurrentPos(0, 3);
    Drive(car, 1);
    game.In([&] { layer.SetTile({ahead, 3}, tile); });
    Drive(car, 1);
    EXPECT_EQ(car.IsStopped(), waits) << ahead;
    if (!waits) continue;
    game.In([&] { layer.SetTile({ahead, 3}, nullptr); });
    // The next place is 1, which shows that the car stayed at 0 while it waited.
    EXPECT_THAT(Drive(car, 1), ElementsAre(1)) << "and drives on";
  }
}

TEST_F(TileCity, AHelicopterFliesThreeRoundsAndLandsWhereItStood) {
  Lay(R"(<component type="Helicopter" startPosition="5 5" route="Up 1, Right 1, Left 1, Down 1"/>)");
  auto& helicopter = *game.Find("layer")->Get<Helicopter>();
  std::string flight;
  TileLayer::Cell at{5, 5};
  ASSERT_TRUE(game.Until([&] { return helicopter.IsFlying(); }));
  // Looks thirty times a second, often enough to see each leg of one cell, and writes a letter
  // whenever the place has changed.
  for (; helicopter.IsFlying(); game.Play(1 / 30.)) {
    auto now = helicopter.Place();
    if (now.x != at.x) flight += now.x > at.x ? 'R' : 'L';
    if (now.y != at.y) flight += now.y > at.y ? 'U' : 'D';
    at = now;
  }
  // The first and last legs are flown once, for taking off and landing; Right and Left between
  // them are flown three times. That ends at 5 5 again.
  EXPECT_EQ(flight, "URLRLRLD");
  EXPECT_TRUE(game.Until([&] { return helicopter.IsFlying(); })) << "it takes off again";
}

TEST_F(TileCity, AWalkerGoesItsWayThereAndBack) {
  Lay(R"(<object name="walker"><component type="LB_MovingObjects" PatrolPoints="0 0, 5 0, 0 0" MoveSpeed="0.1"/></object>)");
  auto walker = game.Find("walker");
  // Patrol points are cells, and 5 × 0.4 = 2, so beyond 1.85 the walker has nearly reached the far
  // end. Below 0.15 it is nearly back at the start.
  EXPECT_TRUE(game.Until([&] { return walker->Position().x > 1.85f; }));
  float before = walker->Scale().x;
  EXPECT_TRUE(game.Until([&] { return walker->Position().x < 0.15f; }));
  EXPECT_EQ(walker->Scale().x, -before) << "it looks where it goes";
  EXPECT_TRUE(game.Until([&] { return walker->Position().x > 1.85f; })) << "and sets out again";
}

TEST_F(TileCity, TheCloudsPartOverWhatThePlayerHasReached) {
  using enum GridIdentifier;
  TileLayer& clouds = Lay();
  CityGridData grid;
  MetaCityRegionUnlock regions;
  // An area is 3 by 2 cells from x on. All kinds but decorations are listed as regions too, with
  // the ids of what they open when their turn comes.
  auto add = [&](const std::string& id, GridIdentifier kind, int x, int subCity,
                 std::vector<std::string> opens = {}) {
    EXPECT_TRUE(grid.StoreAsset({id, kind, id, {{x, 0, 0, 3, 2, 1}}}));
    if (kind != Decoration) regions.cityRegionList.push_back({id, opens, subCity});
  };
  add("first", Business, 0, 1);
  add("second", Business, 10, 2, {"tree", "path"});
  add("third", Business, 20, 3);
  add("bank", Bank, 30, -1);
  add("police", Police, 40, -1);
  add("tree", Decoration, 50, -1);
  add("path", UnlockCityRegion, 60, -1);
  EXPECT_FALSE(grid.StoreAsset({"other", Business, "first", {}}));
  CityDecorationGridData decorations;
  decorations.FetchDecorationItemsFromGridDatabase(grid);

  auto tileOf = [](const char* name) { return std::make_shared<Tile>(Tile{.name = name}); };
  auto cloud = tileOf("cloud");
  game.In([&] {
    for (int x = 0; x < 70; ++x)
      for (int y = 0; y < 2; ++y) clouds.SetTile({x, y}, cloud);
    MetaCItyFOW fog(grid, regions, decorations, &clouds);
    fog.Tile_Progress = tileOf("progress");
    fog.Tile_Complete = tileOf("complete");
    fog.Tile_Locked = tileOf("locked");
    // Sub-city 2 is the current one, so "first" is finished and "third" comes later. The 25 stars
    // are enough for the bank but not for the police.
    fog.Start(2, 25);
  });
  auto at = [&](int x, int y) {
    auto found = clouds.TileAt({x, y});
    return found ? found->name : "";
  };
  struct {
    const char* what;
    int x;
    const char *corner, *marker;
  } areas[] = {{"finished", 0, "", "complete"},          {"current", 10, "", "progress"},
               {"later", 20, "cloud", "cloud"},          {"bank, with 25 stars", 30, "cloud", ""},
               {"police", 40, "cloud", "locked"},        {"decoration", 50, "cloud", "cloud"},
               {"opened by the current one", 60, "", ""}};
  for (auto& area : areas) {
    // The corner shows whether the clouds are gone, and the cell at x + 1 in the upper row carries
    // the marker. A cell without a tile reads as an empty name.
    EXPECT_EQ(at(area.x, 0), area.corner) << area.what;
    EXPECT_EQ(at(area.x + 1, 1), area.marker) << area.what;
  }
  // The first area covers x 0 to 2, so 3 is the first cell outside it.
  EXPECT_EQ(at(3, 0), "cloud") << "beyond the area";
  // The current region opens the tree, so it can be used although its clouds are still there.
  EXPECT_TRUE(decorations.GetDecorationAreaIdentifier("tree")->isInteractable);
}

}  // namespace
