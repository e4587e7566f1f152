/*
 * Sets where the tokens stand when a match starts. One PlayClicked takes the positions from the
 * data it is given, the other lays them out itself and changes to the Ludo scene.
 */
#include "lobby/MenuController.h"

#include "app/AppManager.h"
#include "app/PreferenceKeys.h"
#include "app/SceneTransition.h"
#include "engine/Device.h"

namespace {
constexpr int kPlaces = 4, kBase = -1;
}

void MenuController::PlayClicked(const StartGameData& start) {
  auto app = AppManager::Instance();
  Of<Device>().Protected().Set(NameOf(EKey::TABLE_ID), app->roomTableId->tableId);
  AddPawnStacksData(start.ps);
  app->playerTap->BrickCell = start.brickCells;
}

void MenuController::AddPawnStacksData(const PawnStacks& stacks) {
  auto app = AppManager::Instance();
  PlayerTap& tap = *app->playerTap;
  bool two = app->playerJoined.size() == 2;
  tap.PawnStacks.clear();
  for (int place = 0; place < kPlaces; ++place) {
    std::vector<int>& pos = tap.PawnStacks.emplace_back().pos;
    // Two players sit at places 0 and 2, so the second stack goes to place 2, while 1 and 3 get
    // tokens at the base.
    if (two && place % 2) {
      pos.assign(size_t(tap.NoOfTokens), kBase);
    } else if (auto& tokens = stacks[two ? place / 2 : place]; !tokens.empty()) {
      pos = tokens;
      // Brings the stack to the match's number of tokens: with four, {5, 9} becomes {5, 9, -1,
      // -1}, and a longer one is cut.
      pos.resize(size_t(tap.NoOfTokens), kBase);
    }
  }
}

void MenuController::PlayClicked() {
  auto app = AppManager::Instance();
  PlayerTap& tap = *app->playerTap;
  // A loaded match keeps the positions it already has.
  if (!app->isLoadSaveGame) {
    app->isNewGame = true;
    int seats = int(app->playerJoined.size());
    tap.PawnStacks.assign(kPlaces, {std::vector(size_t(tap.NoOfTokens), app->localCheatIndex)});
    // With the quick rules one token of everybody is on its way already.
    if (tap.SubModeType == EModeType::QUICK)
      for (int seat = 0; seat < seats; ++seat)
        tap.PawnStacks[size_t(seats == 2 ? seat * 2 : seat)].pos[0] = 0;
  }
  SceneTransition::Instance()->ChangeScene(EScene::Ludo, SceneTransitionType::None);
}
