#include "match/setup/MatchOrder.h"

#include "app/AppManager.h"
#include "app/Scenes.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Fields.h"
#include "lobby/MenuController.h"
#include "lobby/TableRequest.h"
#include "match/SavedMatches.h"
#include "net/LoginManager.h"
#include "net/PlayerProfile.h"

std::optional<MatchOrder> MatchOrder::From(const std::string& text) {
  MatchOrder order;
  for (auto& word : FieldReader::Words(text)) {
    if (word == "pass")
      order.type = EGameType::PASSNPLAY;
    else if (word == "online")
      order.type = EGameType::ONLINE;
    else if (word == "2" || word == "3" || word == "4")
      order.players = word[0] - '0';
    else if (word == "quick")
      order.mode = EModeType::QUICK;
    else if (word == "computer" || word == "medium")
      order.computer = EAIMode::MEDIUM;
    else if (word == "easy")
      order.computer = EAIMode::EASY;
    else if (word == "hard")
      order.computer = EAIMode::HARD;
    else if (word == "saved")
      order.saved = true;
    else
      return std::nullopt;
  }
  return order;
}

void MatchOrder::Begin() const {
  if (type == EGameType::ONLINE) return LoginManager::Instance()->Get<TableRequest>()->Ask(players, mode);
  auto app = AppManager::Instance();
  auto kept = SavedMatches::Load().savedGameDatas;
  if (saved && !kept.empty()) {
    SavedMatches::Resume(kept.back());
  } else {
    PlayerTap& tap = *app->playerTap;
    tap.ResetAll();
    tap.MainGameType = type;
    tap.SubModeType = mode;
    tap.NoOfPlayers = players;
    app->playerJoined.clear();
    app->IsAI = computer != EAIMode::NONE;
    constexpr EColor colors[] = {EColor::BLUE, EColor::RED, EColor::GREEN, EColor::YELLOW};
    constexpr const char* names[] = {"Amira", "Diego", "Yuki", "Noah"};
    for (int i = 0; i < players; ++i) {
      PlayerJoinedData player;
      player.name = names[i];
      if (i == 0) {
        player._userId = app->playerProfile->UserId();
        std::string own = app->playerProfile->Name;
        if (app->IsAI && !own.empty()) player.name = own;
      }
      player.color = colors[players == 2 ? i * 2 : i];
      player.isBot = i > 0 && app->IsAI;
      player.aiMode = player.isBot ? computer : EAIMode::NONE;
      app->playerJoined.push_back(player);
    }
  }
  MenuController::PlayClicked();
}

void MatchOrder::BeginOnline() const {
  // Nobody is asked for a language or told a story first.
  Of<Device>().Protected().Set("LanguageSelected", true);
  LoginManager::Instance()->Get<TableRequest>()->AskWhenConnected(players, mode);
}
