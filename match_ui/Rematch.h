#pragma once

#include <map>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "match/RematchPayloads.h"
#include "net/LoginTypes.h"

// Playing again at the same table: the player asks, hears what the others say to it, and waits no longer than
// the clock on the button runs. The next match itself comes by the server's start, which
// PlayerJoinedEventController takes.
class Rematch : public Component {
 public:
  // The standing has changed. Once the match is over for all, everybody may ask.
  void OnStanding();
  // Nobody can ask here any more.
  void Close();

  // Whoever has asked stays, until that is settled: then nothing else can be used.
  Event<bool> onWaiting;
  // What somebody says to another match: who, and the id of the text.
  Event<const std::string&, const std::string&> onSaid;
  bool IsWaiting() const { return isWaiting; }
  TEMPLATE_FIELDS(btnRematch, txtCounter)

 private:
  enum class RematchTimerState { None, Running, Finished };

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnClickReMatch();
  void ReMatchResponse(const std::string& answer);
  void RematchNotificationResponce(const std::string& push);
  void NoPlayerFound(const std::string& push);

  // After a lost connection much may have been said.
  void SocketConnected(SOCKET_STATE state);
  void AskForWishes();
  void OnWishes(const std::string& answer);
  void Hear(const std::string& who, RematchNotice notice);

  void CountDown();
  void CounterFinished();
  void WaitForStart();
  void OnNoStart();
  // It won't come to another match, or not now: the player can go on.
  void End(const char* why);
  void SetWaiting(bool waits);
  // How many could play, and how many of them want to.
  int Company() const;
  int Asked() const;
  bool IsEnough() const;

  RematchTimerState rematchtimerState = RematchTimerState::None;
  double endsAt = 0;
  bool isWaiting = false, hasAsked = false, isStarting = false;
  std::map<std::string, RematchNotice> wishes;

  Ref<Button> btnRematch;
  Ref<::Text> txtCounter;
};
