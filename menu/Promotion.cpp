/*
 * The first tap after the popup is logged once: the exchange clears the flag while testing it, so
 * later taps log nothing.
 */
#include "menu/Promotion.h"

#include <utility>

#include "ads/analytics/FirebaseAnalyticEvents.h"

void Promotion::SendOnTapFollowUpEvent(const std::string& key) {
  if (std::exchange(isFromPromotionPopup, false))
    FirebaseAnalyticEvents::LogEventWithBank(ANALYTIC_EVENTS::feature_popup, key);
}
