/*
 * Builds an address on the selected server for this player, shares it inside a translated sentence
 * and then shows a toast; without internet a popup comes instead of all that.
 */
#include "app/Brag.h"

#include "app/LocalizationManager.h"
#include "app/NoInternetPopup.h"
#include "app/ToastManager.h"
#include "base/Text.h"
#include "engine/Engine.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "phone/ShareSheet.h"

std::string ShareLink(char kind) {
  auto server = CBestHttpNetworkManager::Instance()->CurrentSelectedServer();
  auto& player = ThePlayer().UserId();
  // Both branches become a std::string, so kind is appended as a character: player "42" and kind
  // 'c' end in "/misc/fbshare/42/c".
  return (server ? server->GetBaseURL() + "/misc/fbshare/" + player + "/" : "") + kind;
}

void Brag(const char* term, const std::string& what, char kind) {
  if (!InternetReachability::Instance()->IsReachable())
    return NoInternetPopup::Show(NoInternetPopup::ConnectionLost);
  auto texts = LocalizationManager::Instance();
  // Whoever shows a preview of an address keeps it: each time it is another one.
  std::string link = ShareLink(kind) + "?t=" + std::to_string(TheLoop().UtcMilliseconds());
  Of<ShareSheet>().Share(Fill(texts->GetTerm(term), what, link));
  ToastManager::Instance()->ShowToast(texts->GetTerm("private.copied"));
}
