#pragma once

#include "engine/core/Singleton.h"
#include "match/setup/MatchOrder.h"

// Asks the server for a seat at the public table that was ordered, and begins the match when there is one.
// Whoever still sits at another table comes back to that one instead.
class TableRequest : public WholeRun<TableRequest> {
 public:
  void Ask(MatchOrder match);
  Routine AskWhenConnected(MatchOrder match);
  // The server has refused a seat or a room: leads back to the match that is still open, or says so.
  void FindOutWhy();
  // The player sits at the table that the order names.
  static void Enter(const MatchOrder& seated);

 private:
  void OnAnswer(const std::string& answer);
  void OnRefused(const std::string& running);
  MatchOrder order;
};
