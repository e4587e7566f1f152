#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/Currencies.h"
#include "app/GameConfig.h"
#include "app/Singleton.h"
#include "lobby/PlayerJoinedData.h"
#include "lobby/TablePayloads.h"
#include "match/GameTypes.h"
#include "match/MatchPayloads.h"
#include "match/PlayerTap.h"
#include "match/SavedGames.h"
#include "match/XpAndLevelManager.h"
#include "match_ui/EmojiConfig.h"
#include "net/ServerTypes.h"

class CBestHttpNetworkManager;
class Image;
struct PlayerProfile;
class SplashScreenController;

enum class NextGameState { NONE, GOTOONLINE2P, GOTOONLINE4P, GOTOPWF };
enum class LastGamestatus { None = -1, FIRST, SECOND, THIRD, FOURTH };

// Starts the app (see AppStart.cpp) and holds what truly belongs to all. Each room keeps its own state: see
// OfPlayer.h.
class AppManager : public WholeRun<AppManager> {
 public:
  // Services.
  Ref<CBestHttpNetworkManager> m_BestHttpNetworkManager;
  Ref<SplashScreenController> m_SplashScreenController;
  // The game configuration as it is now. It is loaded more than once: ask anew, keep no pointer into it.
  const GameConfig& GameConfigRef() const;

  std::shared_ptr<PlayerProfile> playerProfile;

  // The match that is being set up or played.
  std::shared_ptr<PlayerTap> playerTap;
  std::vector<PlayerJoinedData> playerJoined;
  PlayerJoinedData PWFOwnerData;
  std::shared_ptr<TableInit> tableInit;
  std::shared_ptr<RoomTableId> roomTableId;
  std::optional<LobbiesModelData> selectedLobbyData, previousSelectedLobbyData;
  int gameProfileIndex = 0, creatOrJoinRoomIndex = 0, localCheatIndex = -1, PNPRotateIndex = 0;
  bool isNewGame = false, isGameResumed = false, isLoadSaveGame = false, isAllGameDataLoaded = false;
  std::shared_ptr<SaveGameDetails> saveGameDetails;
  std::optional<SavedGameData> selectedSaveGameData;
  EGameType preGameMode = EGameType::ONLINE, GotoMenuMode = EGameType::NONE;
  bool IsAI = false, ISFtueMode = false;
  TimerValues GamePlayTimerValues;
  std::string DiceLogicType;
  int BotsCountInGame = 0;
  std::vector<std::string> botsTypeIngame;
  std::vector<InGameChatResponse> InGameChatHistory;  // what was said before the player came back
  XpAndLevelManager xpAndLevelManager;

  // The undo of a roll.
  bool Is_NewUndoLogic = true, Is_UndoUsed = false;
  UndoData undoData;
  UndoInitData undoInitData;
  UndoResData undoResponce;

  // Results and the next match.
  bool isRematchGame = false, isRematchPWFGame = false, isRematchONLINEGame = false,
       isDisplayedResultScreen = true;
  int RematchTimer = 30, lastGameWincoins = 0, lastgameEnergy = 0, lastgameShield = 0;
  NextGameState nextGameState = NextGameState::NONE;
  LastGamestatus lastGamestatus = LastGamestatus::None;
  int levelNumber = 0, levelupRewardType = 0, levelupRewardvalue = 0;
  bool isLevelUp = false, levelupRewardDisacrd = false, firstGameInSession = false;
  int onlineGamesPlayedCount = 0, numberofgames = 0;

  // The chat of a match: the emojis there are, and what shows them on the board. That goes with the match.
  EmojiConfig emojiConfig;
  std::vector<Ref<SceneObject>> listofEmojiAndChantGameobj;
  void AddEmojiAndChatObject(SceneObject& object) { listofEmojiAndChantGameobj.push_back(&object); }

  // Start-up.
  bool isAppLoaded = false, isAppJSONDataFetched = false, isServerConfigFetched = false,
       isSetServerCalled = false;
  bool activeCheat = false;

  // Every match on the server counts, for the offers that come after some.
  void SetOnlineGames(int count);
  void SetServerType(ServerType type);
  ServerType SavedServerType() const;
  // Everything that depends on the chosen server.
  void SetGameValueAsPerConfig();
  // Asks for the city map once; the asset downloads wait for it and for the configuration.
  void OnSetServer();
  // Art that isn't part of the app comes from where the configuration says.
  void SetABRunTimePath();
  // Asks for the ads that are missing, at the start and whenever the connection is back.
  void InitAdController();
  void startNormalFlow();

  // The pace of matches, as the configuration has it for this server.
  void SetGamePlayTimers();
  // What the chosen lobby gives to that many players; nothing without a lobby.
  RewardPrices SelectedLobbyReward() const;

  // The picture of a player, by what their record says of it; and that of the player at this device.
  void GetProfileImageByPImg(const std::string& pImg, Image& image);
  void SetPlayerProfilePic(Image& image);

  void InitGenericEconomyHeader(SceneObject& parent);
  void ToggleGenericEconomyHeader(bool shown);
  // For developers: a request that failed.
  void ShowErrorToast(int status);

  // The next match is one on the server, or one on this device.
  bool IsOnline() const { return Is(EGameType::ONLINE) || Is(EGameType::PRIVATE); }
  bool IsOffline() const { return Is(EGameType::PASSNPLAY) || Is(EGameType::COMPUTER); }

 private:
  void OnInstance() override;
  void OnStart() override;
  Routine GameSartup();
  Routine ShowBanner();
  void InitGame();

  bool Is(EGameType type) const { return playerTap && playerTap->MainGameType == type; }
};
