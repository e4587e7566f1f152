#pragma once

#include "engine/core/Component.h"
#include "match/GameTypes.h"
#include "net/SocketController.h"

// Asks the server for a seat at a public table, and opens the board when there is one. Whoever still sits at
// another table comes back to that one instead.
class TableRequest : public Component {
 public:
  void Ask(int players, EModeType mode);
  Routine AskWhenConnected(int players, EModeType mode);

 private:
  void OnAnswer(const std::string& answer);
  void OnNoAnswer();
  void SetAsking(bool to);
  bool isAsking = false;
};
