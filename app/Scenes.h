/*
 * Gives scenes and screens the numbers by which they are loaded and found. Screen numbers repeat
 * between scenes, MAINMENU and GAME both being 0, so the SceneOf overloads derive the scene from
 * the enumeration's type, and ScreenFlow's IsOn checks both. Each name list repeats its
 * enumeration and has to change with it.
 */
#pragma once

#include "base/Record.h"
#include "engine/core/Run.h"
#include "engine/core/Scenes.h"

// The position is the number given to Scenes for loading, Map being 5, so a scene inserted earlier
// shifts those after it.
enum class EScene { Splash, Menu, Ludo, Loading, Business, Map, Raid };
ENUM_NAMES(EScene, Splash, Menu, Ludo, Loading, Business, Map, Raid)

inline bool IsIn(EScene scene) {
  // When no scene has a number yet and it is negative, this is false for every scene.
  return Of<Scenes>().CurrentNumber() == int(scene);
}

enum class SceneTransitionType { None, Cloud, Wallpaper };

// A screen's number is its place in its own scene's list of screens; `SceneOf` says whose list one is in.

enum class ESplashScreens { SPLASH, LOGIN, FTUECUTSCENES };
ENUM_NAMES(ESplashScreens, SPLASH, LOGIN, FTUECUTSCENES)
constexpr EScene SceneOf(ESplashScreens) {
  return EScene::Splash;
}

// Inserting a screen renumbers those after it, and a plain number used as an index or as
// startIndex would then mean another screen.
enum class EMenuScreens {
  MAINMENU,
  FRIENDS,
  RANKING,
  INVENTORY,
  STORE,
  LOGIN,
  ONLINE_LOBBY,
  PRIVATE_MODE,
  VS_COMPUTER,
  PASS_N_PLAY,
  PLAYERPROFILE,
  SETTING,
  EXIT,
  SPIN_WHEEL,
  KILLCHESTREWARD,
  EDITPROFILE,
  AUTOLOGOUT,
  LEAVEROOM,
  LOAD_SAVED_GAME,
  RATEUS,
  KILLCHESTINFO,
  SPIN_WHEEL_REWARD,
  DELETESAVEGAMESCREEN,
  SEARCHPLAYERSCREEN,
  REMOVEPLAYERPOP,
  PERSONALCHAT,
  RESUME_GAME_LOADING,
  GAMEMODEINFO,
  CONTACTUS,
  DAILYGOALS,
  FREEREWARDS,
  STARMILESTONE,
  HOWTOPLAY,
  DOUBLINGRULES,
  REFERANDEARN,
  CHESTRULES,
  IntroduceNewChanges,
};
ENUM_NAMES(EMenuScreens, MAINMENU, FRIENDS, RANKING, INVENTORY, STORE, LOGIN, ONLINE_LOBBY, PRIVATE_MODE,
           VS_COMPUTER, PASS_N_PLAY, PLAYERPROFILE, SETTING, EXIT, SPIN_WHEEL, KILLCHESTREWARD, EDITPROFILE,
           AUTOLOGOUT, LEAVEROOM, LOAD_SAVED_GAME, RATEUS, KILLCHESTINFO, SPIN_WHEEL_REWARD,
           DELETESAVEGAMESCREEN, SEARCHPLAYERSCREEN, REMOVEPLAYERPOP, PERSONALCHAT, RESUME_GAME_LOADING,
           GAMEMODEINFO, CONTACTUS, DAILYGOALS, FREEREWARDS, STARMILESTONE, HOWTOPLAY, DOUBLINGRULES,
           REFERANDEARN, CHESTRULES, IntroduceNewChanges)
constexpr EScene SceneOf(EMenuScreens) {
  return EScene::Menu;
}

// EXIT is 5 here but 12 in the menu, so a bare number says nothing without its scene. Going back
// from GAME opens EXIT instead of leaving the screen.
enum class EGameScreens {
  GAME,
  RESULT,
  GAMEPLAYSETTING,
  INFO,
  STORE,
  EXIT,
  PROFILE,
  CHAT,
  ONLINE_RESULT,
  SAVE_GAME,
  GROUP_CHAT,
  NO_INTERNET_UI,
  PRIVATE_SEARCHING,
  PRIVATE_FIREND_INVITE,
  LEAVEROOM,
  ONLINE_SEARCHING,
  CHATDISABLESCREEN,
  GIFT,
  PERSONALCHAT,
  EMOJI,
  EMOJI_LOCK_SCREEN,
  FTUE_RESULT,
  REPORT_PLAYER,
  GAMESYNC_SCREEN,
  LEVEL_UP,
  INGAMECHALLENGE,
  POWERUP_INFO,
};
ENUM_NAMES(EGameScreens, GAME, RESULT, GAMEPLAYSETTING, INFO, STORE, EXIT, PROFILE, CHAT, ONLINE_RESULT,
           SAVE_GAME, GROUP_CHAT, NO_INTERNET_UI, PRIVATE_SEARCHING, PRIVATE_FIREND_INVITE, LEAVEROOM,
           ONLINE_SEARCHING, CHATDISABLESCREEN, GIFT, PERSONALCHAT, EMOJI, EMOJI_LOCK_SCREEN, FTUE_RESULT,
           REPORT_PLAYER, GAMESYNC_SCREEN, LEVEL_UP, INGAMECHALLENGE, POWERUP_INFO)
constexpr EScene SceneOf(EGameScreens) {
  return EScene::Ludo;
}

// The numbers are written out and skip 4 and 9, so position doesn't count here. ScreenInfo doesn't
// read this enumeration's names; a map screen's index is given as a plain number, such as 3 for
// ShipPopup.
enum class MapScreens {
  MainMapScreen = 0,
  BuildBankPopup = 1,
  BuildShipPopup = 2,
  ShipPopup = 3,
  BusinessInfo = 5,
  Settings = 6,
  StoreScreen = 7,
  BusinessExceeded = 8,
  BankPopUp = 10,
  ContactUs = 11,
  MigrationMapIntroduce = 12,
  MigrationMapPages = 13,
  CityCompletionScreen = 14,
  BookMapScreen = 15,
  ShieldPopup = 16,
  StarMilestone = 17,
  CityIntroductionScreen = 18,
  RaidAlert = 19
};
constexpr EScene SceneOf(MapScreens) {
  return EScene::Map;
}
