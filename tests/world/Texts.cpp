/*
 * Checks the world that is made from the text assets: how mistakes in them are reported, whether
 * the templates find their pictures, whether the map's data form names real things, and how far
 * drawings reach. A World is built from a folder of texts, and a Store on top of it yields the
 * pictures and templates to look through. The tests for mistakes work on a temporary copy with one
 * line added, so the assets themselves stay as they are.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/Files.h"
#include "base/Json.h"
#include "tests/TestFolder.h"
#include "tools/world/CityLayers.h"
#include "tools/world/Store.h"

// The world's texts and what is drawn from them.
namespace {

const std::string kAssets = ASSETS, kTemplates = kAssets + "/world/templates";

// What a designer reads when these texts have one line more.
std::string MistakeIn(const std::string& file, const std::string& line) {
  // Each call has a folder of its own, so one case's line can't disturb the next. A file name that
  // is none of the five changes nothing and gives "none".
  TestFolder folder;
  for (std::string name : {"world/colours.txt", "world/things.txt", "world/buildings.txt", "world/cities.txt",
                           "config/citymap.json"})
    Files::Write(folder + "/" + name,
                 *Files::Read(kAssets + "/" + name) + (name.ends_with("/" + file) ? line + "\n" : ""));
  // Constructing the World is the whole trial: it reads the texts and throws at a mistake.
  try {
    World world(folder);
  } catch (const std::exception& error) {
    return error.what();
  }
  return "none";
}

TEST(WorldTexts, AMistakeIsNamedWithItsPlaceAndReason) {
  struct {
    const char *file, *line, *mistake;
  } cases[] = {
      {"buildings.txt", "Tower: bxo 20x20", "there is no part or thing called 'bxo'"},
      {"buildings.txt", "Tower: box 20x20 greeen", "box: it doesn't understand 'greeen'"},
      {"buildings.txt", "Tower: door arch", "door: it doesn't understand 'arch'"},
      {"buildings.txt", "Tower: drum", "'drum' needs a size like 50x30"},
      {"buildings.txt", "Tower: drum 1/2/3/4/5x20", "drum: '1/2/3/4/5' aren't one to four values"},
      {"buildings.txt", "= Bar: red blue | plain", "a business needs: wall roof trim icon map"},
      {"things.txt", "palm: O 0 0 5 red", "a thing needs a name of its own"},
      {"things.txt", "gate: O 0 0 5 red", "this word has another meaning already"},
      {"things.txt", "moon: O 0 0 red", "can't read 'O 0 0 red': wrong number of values"},
      {"things.txt", "moon: O 0 0 5 rde", "there is no colour called 'rde'"},
      {"things.txt", "moon: P M 0 0 X 3 red", "a path doesn't know"},
      {"cities.txt", "plam 20 30", "there is no thing called 'plam'"},
      {"cities.txt", "palm 20", "a place has two numbers"},
      {"colours.txt", "dusk #FF8A7 #E0372F #9C1D22", "#FF8A7 is no tone like #FF8A78"},
  };
  // The message needs only to contain the expected words. MistakeIn runs a second time only when a
  // case fails, to show the whole message.
  for (auto& c : cases)
    EXPECT_NE(MistakeIn(c.file, c.line).find(c.mistake), std::string::npos) << MistakeIn(c.file, c.line);
  // The counterpart to the cases: a line without a mistake must pass, so adding a line does no
  // harm by itself.
  EXPECT_EQ(MistakeIn("things.txt", "moon: O 0 50 40 yellow"), "none");
}

TEST(WorldStore, EachKeyOfTheMapHasItsTemplateAndPictures) {
  World world(kAssets);
  Store store(world, kTemplates);
  std::set<std::string> known;
  // The insertion fails for a key that is there already, so duplicates are found too. Pictures
  // must be gathered before the texts are searched, since the texts refer to them; the ending is
  // added because the texts name them with it.
  for (auto& picture : store.pictures) EXPECT_TRUE(known.insert(picture.key + ".png").second) << picture.key;
  for (auto& text : store.texts) {
    EXPECT_TRUE(known.insert(text.file).second);
    // Goes from one ".png" to the next and takes the name from behind the nearest quotation mark
    // before it: "CityLife/dog.png" in quotes gives CityLife/dog.png. Without such a mark the name
    // begins at the start of the text.
    for (size_t at = text.text.find(".png"); at != text.text.npos; at = text.text.find(".png", at + 1)) {
      size_t from = text.text.rfind('"', at) + 1;
      std::string named = text.text.substr(from, at + 4 - from);
      // A name without a folder is let through unchecked.
      EXPECT_TRUE(known.contains(named) || named.find('/') == named.npos) << text.file << " needs " << named;
    }
  }
  for (auto key :
       {"City_shore.xml", "Bank_sweets.xml", "Business_boating-point.xml", "Scene_high-court.xml",
        "Upgrade_beach-resort.json", "Ship.xml", "BookMapScreen.xml", "CityBuildImages/CityBuild_16.png"})
    EXPECT_TRUE(known.contains(key)) << key;
}

TEST(WorldStore, ACitysMapIsAlsoThereAsData) {
  World world(kAssets);
  auto map = *Json::Parse(CreateJsonInfoForMetacity(world, world.cities.cities.at(0)));
  // Layer and tile are joined into one name, so a thing must also lie in its right layer: a dog on
  // the ground wouldn't count as "walkers dog".
  std::set<std::string> things;
  for (auto& layer : map["layers"].Items())
    for (auto& tile : layer["tiles"].Items())
      things.insert(layer["layerName"].Text() + " " + tile["name"].Text());
  for (auto thing : {"ground fountain", "ground palm", "walkers dog"})
    EXPECT_TRUE(things.contains(thing)) << thing;
  auto areas = *Json::Parse(AreasAsData(world));
  EXPECT_EQ(areas["gridData"].Size(), 5u);
  // The order of the areas matters here, for the bank is expected as the first of the five.
  auto& bank = areas["gridData"][0];
  EXPECT_EQ(bank["identifierName"].Text() + " " + bank["identifierId"].Text(), "Bank bank");
  EXPECT_GT(bank["size"]["x"].Int(), 0);

  std::set<std::string> pictures;
  for (auto& picture : Store(world, kTemplates).pictures) pictures.insert(picture.key);
  auto traffic = *Json::Parse(TrafficAsData(*Files::Read(kTemplates + "/City.xml")));
  EXPECT_GT(traffic["roadInX"][0]["sizes"]["sizeX"].Int(), 0);
  // With no vehicles the loop below would pass without having checked a tile.
  EXPECT_GT(traffic["vehicles"].Size(), 0u);
  for (auto& car : traffic["vehicles"].Items())
    for (auto& tile : car["attachedTiles"].Items())
      EXPECT_TRUE(pictures.contains("CityLife/" + tile["tileName"].Text())) << tile["tileName"].Text();
}

TEST(WorldPictures, ABuildingGrowsWithItsLevels) {
  World world(kAssets);
  for (auto& business : world.businesses)
    for (size_t i = 0; i < business.buildings.size(); ++i) {
      // The second pen comes from the first before anything is drawn, so that each level is
      // measured by its own pen. A building that reaches 100 at level 1 must pass 120 at the last.
      Pen first(world.colours, world.things), last = first.Another();
      business.DrawBuilding(first, i, 1);
      business.DrawBuilding(last, i, kLevels);
      EXPECT_GT(last.Reach().high, first.Reach().high * 1.2) << business.name << " " << i + 1;
    }
}

TEST(WorldPictures, NothingReachesBelowItsSheet) {
  World world(kAssets);
  // The loop keeps this temporary Store alive until its end because it runs over a data member of
  // it.
  for (auto& picture : Store(world, kTemplates).pictures)
    if (picture.frame == Picture::Frame::OnFoot) {
      // Heights count upwards from the foot, so whatever hangs below it is negative, and kBelow is
      // how far that may go.
      EXPECT_GT(picture.Drawn(world).Reach().low, -Picture::kBelow) << picture.key;
    }
}

}  // namespace
