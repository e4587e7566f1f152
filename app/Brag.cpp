#include "app/Brag.h"

#include "app/LocalizationManager.h"
#include "app/NoInternetPopup.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "phone/ShareSheet.h"

std::string ShareLink(char kind) {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  auto& player = ThePlayer().UserId();
  return (server ? server->GetBaseURL() + "/misc/fbshare/" + player + "/" : "") + kind;
}

void Brag(const char* term, const std::string& what, char kind) {
  if (!InternetReachability::Instance()->IsReachable())
    return NoInternetPopup::Show(NoInternetPopup::ConnectionLost);
  auto texts = LocalizationManager::Instance();
  Of<ShareSheet>().Share(Fill(texts->GetTerm(term), what, ShareLink(kind)));
  ToastManager::Instance()->ShowToast(texts->GetTerm("private.copied"));
}
