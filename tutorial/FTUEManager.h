#pragma once

#include <optional>

#include "engine/core/Singleton.h"

// Tells the server of what the tutorials bring.
class FTUEManager : public WholeRun<FTUEManager> {
 public:
  // Asks for the day's login reward, which newcomers don't get before they have come that far.
  void UpdateFtueLevel();
  // The step out of the first match, with what newcomers begin to build with: two bricks more for each thing
  // that they did well there. `done` hears how many bricks came; none when it failed.
  void CollectFirstBricks(int extraBricks, HandlerOf<std::optional<int>> done);
  // The practice match was won. The first time that brings bricks, which fly to their counter when the server
  // has booked them; without a connection that waits for the player's next login.
  void WinPractice();
  Event<int64_t> onPracticeBricks;  // on their way to the counter

 private:
  void OnStart() override;
  void ClaimPractice();
};
