#pragma once

#include "app/ChatPayloads.h"
#include "engine/core/Singleton.h"
#include "match/MatchPayloads.h"
#include "net/ESocketCallType.h"

// Takes what the server says about the running match and hands it to the match's machine, in the order of the
// server's counter. It lives as long as the app: what arrives while no match is open is dropped, and the next
// sync makes up for it.
class OnlineEventReceiver : public WholeRun<OnlineEventReceiver> {
 public:
  // Somebody at the table says something or gives something away.
  Event<const InGameChatResponse&> onChat;
  void InGameChatOnResponse(const InGameChatResponse& chat) { onChat(chat); }
  // The standing of the finished match, also when it was asked for.
  void ShowResult(const OnGameResult& result);
  // Whether the server plays for the local player.
  static void SetAutoPlay(bool on);
  // The local player may have reached a new level with this match.
  static void TakeLevelUp(bool levelUp, int level, const std::optional<levelUpReward>& reward);

 private:
  void OnStart() override;
  template <class Record>
  void Listen(ESocketCallType event, void (OnlineEventReceiver::*handle)(const Record&));
  Routine TakeInTurn(std::function<void(const std::string&)> take, std::string text);

  void RollDiceCallBack(const OnRollDice& roll);
  void UserActionRecieverCallBack(const OnUserAction& action);
  void TurnChangeCallBack(const OnTurnSkip& turn);
  void PlayerLeftResponse(const OnGameLeave& leave);
  Routine RemoveWhoLeft(OnGameLeave leave);
  void AutoEnableResponse(const OnServerAutoTurn& turn);
  void PlayerWonResponse(const OnPlayerWon& won);
  void GameResultResponse(const OnGameResult& result) { ShowResult(result); }
  void ShowStanding(const OnGameResult& result);
  Routine TokenReached(OnGameResult result);
};
