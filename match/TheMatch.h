#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/OfPlayer.h"
#include "app/config/LobbiesConfig.h"
#include "match/PlayerTap.h"
#include "match/SavedGames.h"
#include "match/TablePayloads.h"

// The match that is being set up or played: `TheMatch()`. It stays after its end, for results, chat and the
// next bet, until another one begins.
struct MatchState {
  PlayerTap playerTap;
  std::vector<PlayerJoinedData> playerJoined;  // by seat
  TableInit tableInit;                         // what the server was asked for
  RoomTableId roomTableId;                     // the table that it gave
  std::optional<LobbiesModelData> selectedLobbyData;
  bool isNewGame = false;       // not one that goes on
  bool isGameResumed = false;   // an online one that does
  bool isLoadSaveGame = false;  // one that was kept on the device: selectedSaveGameData
  std::optional<SavedGameData> selectedSaveGameData;
  bool ISFtueMode = false;  // the practice match
  std::string DiceLogicType;
  int BotsCountInGame = 0;
  std::vector<std::string> botsTypeIngame;
  std::vector<InGameChatResponse> InGameChatHistory;  // what was said before the player came back
  int gameProfileIndex = 0;                           // the seat whose profile is open
  int localCheatIndex = -1;                           // for developers: where tokens start

  bool Is(EGameType type) const { return playerTap.MainGameType == type; }
  bool IsOnline() const { return IsOnlineGame(playerTap.MainGameType); }
  bool IsOffline() const { return IsOfflineGame(playerTap.MainGameType); }
  // What the chosen lobby gives to that many players; nothing without a lobby.
  RewardPrices SelectedLobbyReward() const;
};

inline MatchState& TheMatch() {
  return OfPlayer<MatchState>();
}
