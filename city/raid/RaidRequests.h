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
  // Asks for somebody to raid, and goes there. The player sees the energy go at once. What the raid really
  // cost shows when they leave it; one that the server refuses costs nothing.
  void RaidNow(std::function<void()> refused = {});
  void CallOff();  // the one that is being asked for
  // Whether the last one is a day ago, so that the player can be asked to raid again.
  static bool CheckForLastRaidTime();
  // What a raid has brought, until it has flown to the player's balances.
  static constexpr const char* kLoot = "loot";
  // The players whom this one may raid instead.
  void GetRevengeList(HandlerOf<> then, HandlerOf<const CRestErrorResponse&> failed = {});

  // The raids that others made on this player.
  void GetRaidLog(HandlerOf<> then = {});
  void GetLastRaidSummary();
  // Whether the player hasn't read of the last one yet. The server may hear only later that they have.
  bool AreNews() const;
  void HaveRead(const std::string& raidId);
  void HaveReadAll();
  void HaveSeenAll();  // without a word to the server

 private:
  void OnStart() override;
  void OnSceneChange(std::string from, std::string to);
  void EnterRaid();
  Routine TellOfRaids();

  StoredValue<std::string> lastTold{"LastRaidTold"};  // the id of the last raid that was read of
};
