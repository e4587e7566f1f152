#pragma once

#include <optional>

#include "engine/core/Singleton.h"
#include "match/Board.h"
#include "match/LudoStateMachine.h"

struct StartGameData;

// One match from the opening of its scene to the way back to the menu. The machine plays it; this class
// answers who plays where, takes what the local player does, and leaves.
class LudoController : public Singleton<LudoController> {
 public:
  LudoStateMachine& Machine() { return *stateMachine; }
  void Fire(LudoEvent event, const std::any& data = {}, int counter = -1) {
    stateMachine->Fire(event, data, counter);
  }

  bool IsOnline() const;
  // Whether the person at this device plays that seat now: not the computer, nobody elsewhere, not the server
  // for them.
  bool IsRealPlayer(int seat) const;

  // Everybody has come to the table on the server: its match begins on this board.
  void BeginOnline(const StartGameData& start);
  // Seats are set: their dice can be tapped from now on.
  void BindSeats();
  void RollDice();
  // The seat in turn plays that token: by the only value that moves it, or by the one that the player picks.
  void ChooseToken(int token);
  void PlayChosen(LudoEvent offline, LudoEvent online);
  // Online the clock of the seat in turn runs, and no other. Without `left` the turn has its whole time.
  void StartTurnClock(std::optional<double> left = {});

  // The board is open, but others are still to come, or the server is to tell how the match stands.
  bool IsWaiting() const;
  bool IsAtResult() const;
  // It has ended for the player: the result is shown, or comes in a moment.
  bool IsOver() const;

  // Whoever leaves a match that runs knows how it ends: nothing leads back to it, and the winning streak is
  // over. Only one between people at this device is kept. After its end there is nothing to give up.
  void GiveUp();
  // A friend's room has a seat for the player, and its board opens next.
  void LeaveForFriends();
  // Leaving. Online the server is told first, but never waited for long.
  void BackClicked();
  void GoToMainMenu();
  // Not by the player's will: they are told why.
  void SendToMainMenu(const std::string& why = "Socket Issue, Sending you to MAIN MENU");
  bool IsLeaving() const { return isPlayerLeft || isGameExit; }
  // Closes whatever lies over the board, or over its online result.
  void ShowBoard();
  // The local player has finished and sees what the others do.
  void WatchGame();

  bool gameStarted = false;          // the first turn has begun, here or before the player came back
  bool isPlayerWatching = false;     // see WatchGame
  bool isPlayerLeft = false;         // the server is being told that the player leaves
  bool isGameExit = false;           // another scene opens next
  bool backFrom_exitScreen = false;  // left by the player's own will, which the analytics count
  bool OpponentTokenCountAdded = false, isResultCounted = false;  // once a match
  int isAutoBotkillCount = 0;  // how often the server has struck for the player, who was away

 private:
  void OnInstance() override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnQuit() override;
  void OnTokenTap(TokenRef token);
  void OnChooseValue(int value);
  void OnHidePicker();
  void PlayerLeftCallBack(const std::string& answer);
  void LeaveInTime();
  void CheckForInternet(bool available);
  void ShowResultCallback();

  Ref<LudoStateMachine> stateMachine;
};

// Plays the computer's seats of an offline match: after a moment it taps like a person.
class AIManager : public Component {
 public:
  void DiceClick();
  void TokenClick();

 private:
  Routine Roll();
  Routine Choose();
};
