/*
 * Shares a translated text with a link and then shows a toast. Without a connection there is only
 * the popup that says so.
 */
#include "city/Brag.h"

#include "app/LocalizationManager.h"
#include "app/NoInternetPopup.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "net/InternetReachability.h"
#include "phone/ShareSheet.h"
#include "social/SocialRequests.h"

void Brag(const char* term, const std::string& what, char kind) {
  if (!InternetReachability::Instance()->IsReachable())
    return NoInternetPopup::Show(NoInternetPopup::ConnectionLost);
  auto texts = LocalizationManager::Instance();
  std::string link = SocialRequests::Instance()->GetFBShareLink() + kind;
  // The text of the term has to name what as {0} and the link, which ends in kind, as {1}.
  Of<ShareSheet>().Share(Fill(texts->GetTerm(term), what, link));
  ToastManager::Instance()->ShowToast(texts->GetTerm("private.copied"));
}
