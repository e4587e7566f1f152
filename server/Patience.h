#pragma once

#include <string>
#include <unordered_map>

// With who guesses: a few wrong tries are free, then each one costs a wait.
class Patience {
 public:
  Patience(int tries, double seconds) : seconds(seconds), most(tries * seconds) {}

  bool IsOver(const std::string& who, double now) const {
    auto found = until.find(who);
    return found != until.end() && found->second - now > most - seconds;
  }
  void TryWith(const std::string& who, double now) {
    std::erase_if(until, [now](auto& entry) { return entry.second <= now; });
    double& end = until[who];
    end = std::max(end, now) + seconds;
  }

 private:
  double seconds, most;
  std::unordered_map<std::string, double> until;  // when all tries are forgotten
};
