#pragma once

#include <string>
#include <vector>

#include "tests/server/month/Resident.h"

// Whether all agrees that the server keeps of a player: the ledger, the balances, and whatever else counts.
void Audit(GameServer& server, Resident& who);

// What a month is like, evening by evening, in the terms in which the economy was planned.
class Curve {
 public:
  void Note(int day, GameServer& server, Resident& who);
  // How far the city has come, and the tutorials.
  int Levels(const Resident& who) const { return rows.at(who.habit.name).back().levels; }
  int TutorialLevel(const Resident& who) const { return rows.at(who.habit.name).back().own.ftueLevel; }
  void Print(GameServer& server, const Resident& who) const;

 private:
  struct Row {
    int day = 0;
    PlayerProfileData own;
    Balances earned, spent;  // in all; what was paid for with money isn't earned
    int levels = 0, cities = 0, bank = 0, chests = 0, items = 0, upgrades = 0;
  };
  std::map<std::string, std::vector<Row>> rows;  // by the players' names
};
