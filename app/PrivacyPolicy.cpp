/*
 * Opens the privacy policy when there is a connection, at the configured address or, if that is
 * empty, at the built-in one.
 */
#include "app/PrivacyPolicy.h"

#include "app/GameConfig.h"
#include "app/ToastManager.h"
#include "app/UrlLink.h"
#include "net/InternetReachability.h"
#include "phone/WebView.h"

void ShowPrivacyPolicy() {
  if (!InternetReachability::Instance()->IsReachable())
    return ToastManager::Instance()->ShowConnectionToast();
  const std::string& address = TheConfig().start.privacyPolicy;
  Of<WebView>().Show(address.empty() ? UrlLink::privacyPolicy : address);
}
