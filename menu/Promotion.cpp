#include "menu/Promotion.h"

#include <utility>

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "city/City.h"

void Promotion::SendOnTapFollowUpEvent(const std::string& key) {
  if (std::exchange(isFromPromotionPopup, false))
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::feature_popup,
                                     fmt::format("{}_{}", key, City::GetBankLevel()));
}
