#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/Currencies.h"
#include "app/EGameSfx.h"
#include "app/GameConfig.h"
#include "app/Singleton.h"
#include "chests/TreasureData.h"
#include "city/RaidRecords.h"
#include "engine/StoredValue.h"
#include "lobby/PlayerJoinedData.h"
#include "lobby/TablePayloads.h"
#include "match/GameTypes.h"
#include "match/MatchPayloads.h"
#include "match/PlayerTap.h"
#include "match/SavedGames.h"
#include "match_ui/EmojiConfig.h"
#include "match/XpAndLevelManager.h"
#include "net/LoginRecords.h"
#include "net/ServerTypes.h"
#include "rewards/DailyGoalsData.h"
#include "rewards/FreeRewards.h"
#include "social/CountryList.h"
#include "social/ReportedPlayerData.h"
#include "tutorial/eFTUEState.h"

struct Art;
class CBestHttpNetworkManager;
struct CRestErrorResponse;
struct CRestResponse;
class Image;
struct PlayerProfile;
class SplashScreenController;

enum class NextGameState { NONE, GOTOONLINE2P, GOTOONLINE4P, GOTOPWF };
enum class LastGamestatus { None = -1, FIRST, SECOND, THIRD, FOURTH };

// The maintenance state that the configuration's popup order announces.
struct AppUnderMaintenanceData {
  bool Is_UnderMaintainance = false;
  std::string UnderMaintainanceInfo = "Our server is under maintenance \n Please try again later";
};

// The picture of one of the store's offers.
struct COfferPopupDataWithSprite {
  std::string pid, imageURL;
  std::shared_ptr<const Art> bg;
};

// The one state that all features share, for the whole run. Features read and write its fields directly; each
// adds those that it brings, in the group where a reader looks for them. It also starts the app: see
// AppStart.cpp.
class AppManager : public WholeRun<AppManager> {
 public:
  // Services.
  Ref<CBestHttpNetworkManager> m_BestHttpNetworkManager;
  Ref<SplashScreenController> m_SplashScreenController;
  // The game configuration as it is now. It is loaded more than once: ask anew, keep no pointer into it.
  const GameConfig& GameConfigRef() const;

  // The player and the way of signing in.
  std::shared_ptr<PlayerProfile> playerProfile;
  std::shared_ptr<LoginStreak> loginStreak;
  DailyRewardConfig dailyreward;          // the login calendar
  ReportedPlayerData reportedPlayerData;  // what others have complained of
  int ftueLevel = 0;
  std::string appleName, appleNameFromSDK, PlayerOriginContry;
  AllCountries Countrys;
  bool isSilentLogin = false, isOfflineLogin = false, afterOfflineGuestFreshLogin = false;
  bool showFTUEFBLogin = false;  // the tutorial has come to its offer of a sign-in
  bool DailyFreshLogin = false;  // the day's first login, with a reward to collect
  bool isSwitchLogin = false, isAutoLogout = false, isAccountLinked = false,
       IsLeaderboardPopupVisible = false;
  bool IsLoginSettings = false, isManualUpdateProfile = false, autoLogout = false;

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

  // The city.
  RaidOpponentData raidOpponentData;
  UserRaidData userRaidData;
  Raid_Log RaidData;
  CLastRaidSummaryData lastRaid;  // the last one on this player, until it was seen
  ::StarMilestone StarMilestone, BussinessStarData;

  // Rewards, goals, invitations and offers, as the server answered last.
  FreeRewards Free_Rewards;
  FreeRewardInfoData freeRewardInfoData;
  DailyGoalsData GoalsData;
  DailyGoalsMilestone DailyGoalMilestoneData;
  bool activateGoalPanel = false;  // opens the goals on the map once they have come
  TreasureRootData treasureIAPData;
  int gamesCountToShowIAPTreasure = 2;

  // Free energy: where the player wants to go with it, whether there is some, and whether it was granted.
  std::string actionToDO;
  bool comeFromInsufficintPopup = false, showFreeEnergyButton = false, FreeEnergyRewardsSuccess = false;
  bool dailyRewardActive = false;  // a dice or a chest of the login calendar is on the screen

  // The store's offer in the menu: whether it is due, and its picture.
  bool showStoreOfferPopup = false, UserSeenStoreOfferPopupOnce = false;
  std::string m_stroePopupURL;
  std::shared_ptr<const Art> m_storePopupSprite;
  std::vector<COfferPopupDataWithSprite> storePopupSpriteData;  // one for each offer
  bool isFromPromotionPopup = false;

  // Settings.
  bool musicOn = true, sfxOn = true, vibOn = false, notifOn = true, ChatOn = false;

  // The chat of a match: the emojis there are, and what shows them on the board. That goes with the match.
  EmojiConfig emojiConfig;
  std::vector<Ref<SceneObject>> listofEmojiAndChantGameobj;
  void AddEmojiAndChatObject(SceneObject& object) { listofEmojiAndChantGameobj.push_back(&object); }

  // Start-up.
  bool isAppLoaded = false, isAppJSONDataFetched = false, isServerConfigFetched = false,
       isSetServerCalled = false;
  bool activeCheat = false;
  AppUnderMaintenanceData appUnderMaintenanceData;
  // Set when the player left for the store: what's new is told after the update.
  StoredValue<bool> PopupAfterUpdate{"_popupAfterUpdate"};

  // Tutorials.
  bool isNewFtueMig = false, isNewBankFtueMig = false, isNewBuildFtueMig = false, isFtue_On = true,
       showFTUE = true;
  bool showFtueAfterLanguageSelect = false;  // the first tutorial begins at once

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
  void GameSettingSetUp();

  // Takes the login calendar over from the last login.
  void SetDailyRewardData();
  // The pace of matches, as the configuration has it for this server.
  void SetGamePlayTimers();
  // What the chosen lobby gives to that many players; nothing without a lobby.
  RewardPrices SelectedLobbyReward() const;
  std::string GetFBShareLink() const;
  bool IsForceUpdateOn() const;
  std::string FbLoginText() const;  // of the button that signs in with Facebook, or out

  // The picture of a player, by what their record says of it; and that of the player at this device.
  void GetProfileImageByPImg(const std::string& pImg, Image& image);
  void SetPlayerProfilePic(Image& image);

  // Rewards that wait to be collected, for whoever lacks something.
  bool AnyAdsRewrdAvailable(GACHA::CurrencyType currency) const;
  bool CheckRewardAdsForInsufficientCurrencyPopup(InsufficientCurrencyType missing) const;
  bool StarMilestoneRewrdAvailable(const std::string& type) const;
  bool DailyGoalRewrdAvailable(DailyGoalRewardType type) const;
  int GetBankLevel() const;
  bool BankHavingCoinsToCollect() const;
  bool CanRaidIsPossible() const;

  // "gotocity" goes on to the city once it is granted.
  void ClaimFreeEnergyRewards(const std::string& performAction);
  void afterCollectingFreeEnergy();
  // The login calendar's dice, which can be played with for a time.
  void ShowDiceClaimReward();

  // Whether the store's offer is due, and its picture: kept on the device once it was fetched.
  void setofferPopupData();
  void GetInventoryIcons();

  void InitGenericEconomyHeader(SceneObject& parent);
  void ToggleGenericEconomyHeader(bool shown);
  void ToggleMusic(bool on, EGameMusic music, double volume);
  void ToggleSfx();
  // What the player tapped first after the popup that promotes a feature.
  void SendOnTapFollowUpEvent(const std::string& key);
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
  void OnFreeEnergy(const CRestResponse& reply);
  void OnNoFreeEnergy(const CRestErrorResponse& reply);
  std::string OfferFile() const;
  void OnOfferPicture(std::shared_ptr<const Art> picture);
  void ShowOfferPicture(std::shared_ptr<const Art> picture);

  bool Is(EGameType type) const { return playerTap && playerTap->MainGameType == type; }
};
