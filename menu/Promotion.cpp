#include "menu/Promotion.h"

#include <utility>

#include "app/Unbuilt.h"

void Promotion::SendOnTapFollowUpEvent(const std::string&) {
  if (std::exchange(isFromPromotionPopup, false)) Unbuilt("FirebaseAnalyticEvents.LogEvent");
}
