/*
 * Runs an AssetStore against an HTTP server on the same machine and checks what it downloads,
 * keeps on the device, shares and refuses. Put writes files below a server folder whose subfolders
 * become catalogues, an AssetShelf answers requests from it, and the store works in a device
 * folder of its own. The loop moves when it is advanced, so the helpers start a request and then
 * Wait until its callback has replaced the word "nothing". The last test takes the same way
 * through GameAssets within a Run, up to a template's picture on the stage.
 */
#include "engine/AssetStore.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "base/Cipher.h"
#include "base/Files.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/GameAssets.h"
#include "engine/core/Stage.h"
#include "engine/draw/Art.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "tests/TestFolder.h"

namespace {

struct Ship {
  int masts = 0;
  RECORD(masts)
};

// A server with a folder of assets, and a device.
class Assets : public testing::Test {
 protected:
  Assets() {
    Put("city/Ship.json", R"({"masts":3})");
    Put("city/Ship/sail one.png", std::string(300000, 's'));
    Put("city/Ship/Deck/wood.png", "wood");
    Put("items/Dice_1/Preview.png", "dice");
    Put("secret", "not in a catalogue");
    EXPECT_TRUE(server.Listen("127.0.0.1", 0));
    // Each request is counted by its path. The shelf is looked up at that moment, since Put
    // replaces it. A spoiled path keeps its status but gets another body, and for a lost one
    // respond is stored and not called, so that request stays unanswered.
    server.onRequest = [this](const HttpServer::Request& request, HttpServer::Respond respond) {
      ++asked[request.path];
      HttpServer::Reply reply = shelf->Answer(request.path);
      if (request.path == spoiled) reply.body = R"({"data":"please log in first"})";
      if (request.path == lost) return unheard.push_back(respond);
      respond(reply);
    };
    Restart();
    Update();
  }

  void Put(const std::string& file, const std::string& bytes) {
    Files::Write(folder + "/server/" + file, bytes);
    shelf = std::make_unique<AssetShelf>(folder + "/server");
  }
  // Acts as a new start of the program: another store over the same device folder. Address and
  // makers belong to the store object, so they are set again. Ship is loaded without a maker of
  // its own.
  void Restart() {
    store = std::make_unique<AssetStore>(loop, folder + "/device");
    store->SetAddress("http://127.0.0.1:" + std::to_string(server.Port()));
    store->Makes<std::string>([](auto&, auto& bytes) { return std::make_shared<std::string>(bytes); });
  }
  // What the store answers, or "nothing".
  std::string Wait(std::string& answer) {
    // At most 5000 steps of a thirtieth, about 167 s of the loop's time. After that "nothing"
    // itself is returned.
    for (int i = 0; i < 5000 && answer == "nothing"; ++i) loop.Advance(1 / 30.);
    return answer;
  }
  std::vector<std::string> Update() {
    std::vector<std::string> outdated;
    std::string answer = "nothing";
    store->CheckCatalogues([&](const std::string& problem, std::vector<std::string> names) {
      answer = problem;
      outdated = names;
    });
    EXPECT_EQ(Wait(answer), "");
    // Without this the second Wait would see the empty answer of the first and return at once. The
    // update has to answer for an empty list too.
    answer = "nothing";
    store->UpdateCatalogues(outdated, [&](const std::string& problem) { answer = problem; });
    EXPECT_EQ(Wait(answer), "");
    return outdated;
  }
  std::string Download(const std::string& key) {
    std::string answer = "nothing";
    parts.clear();
    if (!store->Download(
            key, [&](const std::string& problem) { answer = problem; },
            [&](double part) { parts.push_back(part); }))
      return "unknown";
    return Wait(answer);
  }
  template <class T>
  std::shared_ptr<T> Load(const std::string& key) {
    std::shared_ptr<T> made;
    std::string answer = "nothing";
    // The problem is expected to be empty even where the type doesn't fit the file; a null pointer
    // alone says so then.
    EXPECT_TRUE(store->Load<T>(key, [&](std::shared_ptr<T> got, const std::string& problem) {
      made = got;
      answer = problem;
    }));
    EXPECT_EQ(Wait(answer), "");
    return made;
  }

  TestFolder folder;
  std::string spoiled, lost;
  std::vector<HttpServer::Respond> unheard;
  Loop loop{Loop::Time::Driven};
  HttpServer server{loop};
  std::unique_ptr<AssetShelf> shelf;
  std::unique_ptr<AssetStore> store;
  std::map<std::string, int> asked;
  std::vector<double> parts;
};

TEST_F(Assets, AKeyBringsWhatItNeeds) {
  EXPECT_FALSE(store->IsHere("Ship"));
  EXPECT_EQ(Download("Ship"), "");
  EXPECT_TRUE(store->IsHere("Ship"));
  EXPECT_TRUE(store->IsHere("Ship/sail one.png"));
  EXPECT_FALSE(store->IsHere("Dice_1/Preview.png"));
  EXPECT_TRUE(std::is_sorted(parts.begin(), parts.end()));
  EXPECT_EQ(parts.back(), 1);
  EXPECT_EQ(Load<Ship>("Ship")->masts, 3);
  EXPECT_EQ(*Load<std::string>("Dice_1/Preview.png"), "dice") << "loading downloads what is missing";
  EXPECT_EQ(Load<Ship>("Ship/Deck/wood.png"), nullptr) << "a picture is no record";
  EXPECT_EQ(Download("Plane"), "unknown");
  // This covers the catalogues as well as the files, so loading Ship after its download asked the
  // server for nothing more.
  for (auto& [path, times] : asked) EXPECT_EQ(times, 1) << path;
}

TEST_F(Assets, WhatIsLoadedIsSharedAndReleased) {
  auto first = Load<Ship>("Ship"), second = Load<Ship>("Ship");
  EXPECT_EQ(first, second);
  std::weak_ptr<Ship> watched = first;
  first.reset();
  second.reset();
  EXPECT_TRUE(watched.expired());
}

TEST_F(Assets, TheCacheSurvivesARestartAndIsChecked) {
  EXPECT_EQ(Download("Ship"), "");
  server.Stop();
  Restart();
  EXPECT_TRUE(store->IsHere("Ship"));
  EXPECT_EQ(Load<Ship>("Ship")->masts, 3) << "without the server";
  EXPECT_NE(Download("Dice_1/Preview.png"), "");

  // Files in the cache are named by the SHA-256 of their bytes. The false content has four bytes
  // like the true one, so its size wouldn't give it away. One bad part makes the whole of Ship
  // count as missing.
  Files::Write(folder + "/device/" + ToHex(Sha256("wood")), "worm");
  Restart();
  EXPECT_FALSE(store->IsHere("Ship"));
}

TEST_F(Assets, ANewVersionReplacesTheOldOne) {
  auto old = Load<Ship>("Ship");
  EXPECT_TRUE(Update().empty());
  Put("city/Ship.json", R"({"masts":4})");
  // Has to come before the last Put, whose new shelf then no longer finds items.
  std::filesystem::remove_all(folder + "/server/items");
  Put("city/Ship/flag.png", "flag");
  EXPECT_EQ(Update(), (std::vector<std::string>{"city", "items"}));
  EXPECT_FALSE(store->Knows("Dice_1/Preview.png"));
  EXPECT_FALSE(store->IsHere("Ship"));
  EXPECT_EQ(Load<Ship>("Ship")->masts, 4);
  EXPECT_EQ(old->masts, 3);
  EXPECT_EQ(asked["/city/Ship/sail one.png"], 1) << "what stayed the same isn't fetched again";
  EXPECT_FALSE(Files::Has(folder + "/device/" + ToHex(Sha256(R"({"masts":3})"))));
}

TEST_F(Assets, WhatTheServerSpoilsIsNotKept) {
  spoiled = "/city/Ship/Deck/wood.png";
  EXPECT_NE(Download("Ship"), "");
  EXPECT_FALSE(store->IsHere("Ship"));
  spoiled.clear();
  EXPECT_EQ(Download("Ship"), "");

  for (std::string path : {"/secret", "/../device/versions.json", "/city/../secret", "/city", "/", "",
                           "/city/Ship/../../secret", "//etc/passwd"})
    EXPECT_EQ(shelf->Answer(path).status, 404) << path;
}

TEST_F(Assets, AnAnswerThatIsNoCatalogueTakesNothingAway) {
  EXPECT_EQ(Download("Ship"), "");
  // Makes items outdated, otherwise the second round would not ask for /items.json.
  Put("items/Dice_2/Preview.png", "another");
  for (std::string path : {"/versions.json", "/items.json"}) {
    spoiled = path;
    std::string answer = "nothing";
    store->CheckCatalogues([&](const std::string& problem, std::vector<std::string> names) {
      answer = problem;
      if (!problem.empty()) return;
      // The check went well, so Wait has to go on until the update answers.
      answer = "nothing";
      store->UpdateCatalogues(names, [&](const std::string& why) { answer = why; });
    });
    EXPECT_NE(Wait(answer), "") << path;
    EXPECT_TRUE(store->IsHere("Ship"));
    EXPECT_TRUE(store->Knows("Dice_1/Preview.png"));
  }
}

TEST_F(Assets, NobodyWaitsLongForAFileThatDoesntCome) {
  lost = "/city/Ship/Deck/wood.png";
  // Hides the counter of the same name. This is the time of the driven loop, which Wait moves by a
  // thirtieth of a second per step.
  double asked = loop.Now();
  EXPECT_NE(Download("Ship"), "");
  EXPECT_LT(loop.Now(), asked + 20);
  lost.clear();
  EXPECT_EQ(Download("Ship"), "");
}

TEST_F(Assets, ACatalogueCantNameFilesOutsideTheCache) {
  Files::Write(folder + "/device/bait", "x");
  // The cache names its files by their hash, so a catalogue's hash may not be a way out of the
  // folder, the name of some file that lies there, or empty. Each round has to find bad outdated
  // again, so the version of a refused catalogue must not be remembered.
  for (std::string hash : {"../bait", "bait", ""}) {
    server.onRequest = [&](const HttpServer::Request& request, HttpServer::Respond respond) {
      if (request.path == "/versions.json") return respond({200, R"({"catalogues":{"bad":"1"}})", {}, {}});
      respond({200, R"({"assets":{"Bait":{"file":"x","size":1,"hash":")" + hash + R"("}}})", {}, {}});
    };
    std::string answer = "nothing";
    store->CheckCatalogues([&](auto&, std::vector<std::string> names) {
      store->UpdateCatalogues(names, [&](const std::string& problem) { answer = problem; });
    });
    EXPECT_EQ(Wait(answer), "catalogue bad: it can't be read");
    EXPECT_TRUE(store->Knows("Ship")) << "the old catalogues stay";
  }
}

TEST_F(Assets, ARunLoadsPicturesAndTemplatesWithThem) {
  Put("city/Cabin/flag.png", Texture(4, 3).ToPng());
  Put("city/Cabin.xml",
      R"(<template name="Cabin"><object><image name="flag" art="Cabin/flag.png"/></object></template>)");
  std::shared_ptr<Art> flag;
  std::shared_ptr<StoredTemplate> cabin;
  ::Run run;
  {
    ::Run::Entry entry(run);
    Of<LoopLink>().loop = &loop;
    Of<Device>().SetDataFolder(folder + "/phone");
    auto& assets = Of<GameAssets>();
    assets.SetAddress("http://127.0.0.1:" + std::to_string(server.Port()));
    assets.CheckCatalogues([&](auto&, std::vector<std::string> names) {
      assets.UpdateCatalogues(names, [&](auto&) {
        // The entry above has ended by the time the loop is advanced, so the run has to be entered
        // again before this is called.
        EXPECT_EQ(&::Run::Current(), &run);
        EXPECT_TRUE(assets.Load<Art>("Cabin/flag.png", [&](auto art, auto&) { flag = art; }));
        EXPECT_TRUE(assets.Load<StoredTemplate>("Cabin", [&](auto made, auto&) { cabin = made; }));
      });
    });
  }
  for (int i = 0; i < 1000 && !(flag && cabin); ++i) loop.Advance(1 / 30.);
  ASSERT_TRUE(flag && cabin);
  EXPECT_EQ(flag->size.x, 4);
  ::Run::Entry entry(run);
  SceneObject* made = Of<Templates>().Copy("Cabin", Of<Stage>().Scene());
  ASSERT_TRUE(made);
  EXPECT_EQ(made->GetBelow<Image>()->NativeSize(), (Vec2{4, 3}));
  // From here ArtStore no longer has the name, although flag still holds its art. The copied image
  // must not depend on that name any more.
  cabin.reset();
  EXPECT_FALSE(ArtStore::Has("Cabin/flag.png"));
  EXPECT_EQ(made->GetBelow<Image>()->NativeSize(), (Vec2{4, 3})) << "what stands keeps its pictures";
}

}  // namespace
