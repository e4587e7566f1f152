/*
 * Turns a failed request's reply into a toast or the no-internet popup. Status 0 together with an
 * unreachable server leads to the popup, by way of OfferRetry; TellWhy sends the rest to a toast.
 */
#include "app/FailedRequest.h"

#include "app/ScreenFlow.h"
#include "app/ToastManager.h"
#include "net/InternetReachability.h"

void OfferRetry(const CRestErrorResponse& reply) {
  auto flow = ScreenFlow::Instance();
  bool isShown =
      flow->IsCurrentActivePop(EPopup::NOINTERNET) || flow->IsCurrentActivePop(EPopup::NoInternetRetry);
  // Requests often fail together: while either popup is the active one, a further failure shows
  // nothing.
  if (reply.Status == 0 && !isShown && !InternetReachability::Instance()->IsReachable())
    flow->ShowPopup(EPopup::NOINTERNET);
}

void SayWentWrong(const CRestErrorResponse& reply) {
  ToastManager::Instance()->ShowToast(IsOutdated(reply) ? "This has just changed" : "Something Went Wrong");
}

void TellWhy(const CRestErrorResponse& reply) {
  if (reply.Status == 0 && !InternetReachability::Instance()->IsReachable())
    OfferRetry(reply);
  else
    SayWentWrong(reply);
}

void ShowStatus(const CRestErrorResponse& reply) {
  ToastManager::Instance()->ShowErrorToast(reply.Status);
}
