#pragma once

#include "engine/core/Singleton.h"
#include "match/TablePayloads.h"

// Keeps the list of those at the player's table while its seats fill, and takes the player to the board when
// the same table plays again.
class PlayerJoinedEventController : public WholeRun<PlayerJoinedEventController> {
 public:
  // Somebody came to the table, or left it.
  Event<> onSeats;
  // A match that has begun: whoever has its board open takes this and lets it play.
  std::optional<StartGameData> startGameData;
  // Nothing else can have happened in it yet.
  bool IsStartFresh() const;

 private:
  void OnInstance() override;
  void PlayerJoinedOne(const std::string& push);
  void PlayerJoined(const std::string& push);
  void StartGameReciever(const std::string& push);
  void BeginRematch();
  void GoToMenu();

  double startedAt = 0;
};
