#pragma once

#include "app/GameUIHandler.h"

// The server is asked for a seat: `OfPlayer<AskingForSeat>()`. Nothing else can be tapped meanwhile, or its
// answer would end another match.
class AskingForSeat {
 public:
  bool IsOn() const { return isOn; }
  void Begin() {
    isOn = true;
    GameUIHandler::Instance()->ShowSimpleLoading("a seat");
  }
  void End() {
    isOn = false;
    GameUIHandler::Instance()->HideSimpleLoading("a seat");
  }

 private:
  bool isOn = false;
};
