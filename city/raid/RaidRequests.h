#pragma once

#include <functional>
#include <string>

#include "engine/StoredValue.h"
#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"

struct CRestErrorResponse;

// What raids ask of the server. The answers lie in `OfPlayer<Raids>()`.
class RaidRequests : public WholeRun<RaidRequests> {
 public:
  // One is asked for at a time. The player sees its energy go at once; what it really cost shows when they
  // leave the raid, and nothing if the server refuses it.
  void RaidNow(std::function<void()> refused = {});
  void CallOff();  // as long as it hasn't begun
  // What a raid has brought, until it has flown to the player's balances.
  static constexpr const char* kLoot = "loot";
  // Whom the player may go to instead.
  void GetRevengeList(HandlerOf<> then, HandlerOf<const CRestErrorResponse&> failed = {});

  // Those that others made on this player.
  void GetRaidLog(HandlerOf<> then = {});
  void GetLastRaidSummary();
  // Each is told once, even if the server hasn't heard yet that the player has read of it.
  bool AreNews() const;
  void HaveRead(const std::string& raidId);
  void HaveReadAll();
  void HaveSeenAll();  // without a word to the server

 private:
  void OnStart() override;
  void OnSceneChange(std::string from, std::string to);
  void EnterRaid();
  Routine TellOfRaids();

  StoredValue<std::string> lastTold{"LastRaidTold"};  // its id
};
