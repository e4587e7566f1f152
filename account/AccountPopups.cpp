/*
 * Runs the popups about the account: deleting it, taking that back, being blocked and linking a
 * second sign-in. They wire their buttons on creation, over a shared base that routes the back key
 * to OnBack(). Those that report on a deletion enter themselves as `shown` in
 * AccountDeleteHandler, which holds other notices back until they clear it. From there the player
 * goes on to a logout, a login, the contact page or the next popup in the order.
 */
#include "account/AccountPopups.h"

#include "account/AccountDeleteHandler.h"
#include "account/AccountNotices.h"
#include "account/ContactUsScreen.h"
#include "account/LoginManager.h"
#include "account/SocialSignIn.h"
#include "app/FailedRequest.h"
#include "app/OfPlayer.h"
#include "app/RefuseBackKey.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "app/UrlLink.h"
#include "engine/template/Templates.h"
#include "menu/PopupOrderManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "phone/WebView.h"

COMPONENT(AccountDeletePopup);
COMPONENT(AccountDeletionInProgressPopUP);
COMPONENT(AccountRevokedPopUp);
COMPONENT(AccountBlockedDelPopUp);
COMPONENT(BlockPlayerScript);
COMPONENT(AccountLinked_PopUp);

namespace {

bool IsSignedIn(ELoginType provider) {
  return SocialSignIn::With(provider)->isLoggedIn;
}

// Enters the popup in the order at program start; isDue is asked later, so a block that arrives
// during play counts too.
const InPopupOrder blocked{{.kind = POPUPORDER::AccountBlock,
                            .popup = EPopup::BLOCK_PLAYER,
                            .isDue = [](const PopupData&) { return ThePlayer().IsBlocked(); },
                            .room = PopupKind::Room::Always}};

}  // namespace

void AccountPopup::OnCreate() {
  // Without a PopupLinker the back key isn't wired; Close(), in contrast, needs one.
  if (auto link = Get<PopupLinker>()) link->onBack += Handler(this, &AccountPopup::OnBack);
}
void AccountPopup::Close() {
  Get<PopupLinker>()->CurrentPopupClose(Object());
}
void AccountPopup::Refuse() {
  RefuseBackKey();
}

void QuestionPopup::OnCreate() {
  AccountPopup::OnCreate();
  // Both pointers name virtual functions, so a press reaches the derived class's version.
  Btn_Continue->onClick += Handler(this, &QuestionPopup::BtnAct_Continue);
  Btn_Cancel->onClick += Handler(this, &QuestionPopup::BtnAct_Cancel);
}

void AccountDeletePopup::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Delete->onClick += Handler(this, &AccountDeletePopup::BtnAct_Delete);
  Btn_Later->onClick += Handler(this, &AccountDeletePopup::Close);
}

void AccountDeletePopup::BtnAct_Delete() {
  // Show() looks at this flag before anything else, so a leftover from an earlier revoke would
  // hide the new request.
  OfPlayer<AccountDeletion>().IsAccountRevoked = false;
  if (TellIfOffline()) return;
  // The popup closes only in OnAccepted(); after a refusal it stays, and TellWhy gets the reply.
  RestAPI::Call(NetworkConstant::ACCOUNT_DELETE_REQUEST, "DELETE",
                Handler(this, &AccountDeletePopup::OnAccepted), {this, TellWhy});
}

void AccountDeletePopup::OnAccepted(const CRestResponse&) {
  Close();
  AccountDeleteHandler::Instance()->LogoutClicked();
}

void DeletionPopup::OnCreate() {
  AccountPopup::OnCreate();
  AccountDeleteHandler::Instance()->shown = this;
}
// Hides AccountPopup::Close() without overriding it. The inherited OnBack() would call the base
// version and leave `shown` set, so the derived popups bring their own OnBack().
void DeletionPopup::Close() {
  AccountDeleteHandler::Instance()->shown = nullptr;
  AccountPopup::Close();
}

void AccountDeletionInProgressPopUP::OnCreate() {
  DeletionPopup::OnCreate();
  Btn_Revoke->onClick += Handler(this, &AccountDeletionInProgressPopUP::BtnAct_Revoke);
  Btn_Close->onClick += Handler(this, &AccountDeletionInProgressPopUP::BtnAct_Close);
}

void AccountDeletionInProgressPopUP::BtnAct_Revoke() {
  bool isSessionOver = OfPlayer<AccountDeletion>().AccountDeletedFromAuthFailer;
  // After a refused session Revoke() starts with a login, so a reachable internet is enough;
  // otherwise TellIfOffline() has to let the player through.
  if (isSessionOver ? InternetReachability::Instance()->IsReachable() : !TellIfOffline())
    AccountDeleteHandler::Instance()->Revoke();
}

void AccountDeletionInProgressPopUP::BtnAct_Close() {
  // Offline the popup stays open, so the player can't slip past it without the logout.
  if (!InternetReachability::Instance()->IsReachable())
    return ToastManager::Instance()->ShowConnectionToast();
  Close();
  AccountDeleteHandler::Instance()->LogoutClicked();
}

void AccountRevokedPopUp::OnCreate() {
  DeletionPopup::OnCreate();
  Btn_Ok->onClick += Handler(this, &AccountRevokedPopUp::OnBack);
}

void AccountRevokedPopUp::OnBack() {
  OfPlayer<AccountDeletion>().IsAccountRevoked = false;
  // Replaces REQUESTED, or Show() would announce the deletion again at the next visit to the menu.
  // It passes false because this popup is still open.
  AccountDeleteHandler::Instance()->Chek_AccountStatus(ACCOUNT_STATE::REVOKED, false);
  Close();
  // What had to wait for this one.
  auto login = LoginManager::Instance();
  // A postponed notice about another device goes first, and onKept and the popup order are then
  // left out. The exchange makes sure it is told once.
  if (std::exchange(Of<AccountNotices>().disconnectedPopupNeedToShow, false))
    return login->MultiLoginCheckResponse("");
  AccountDeleteHandler::Instance()->onKept();
  if (auto queue = PopupOrderManager::Instance()) queue->AddPopupsToList();
}

void BlockPlayerScript::OnCreate() {
  AccountPopup::OnCreate();
  termsOfuseBtn->onClick += Handler(this, &BlockPlayerScript::OnTerms);
  contactBtn->onClick += Handler(this, &BlockPlayerScript::OnContact);
  closeBtn->onClick += Handler(this, &BlockPlayerScript::OnClose);
}

void BlockPlayerScript::OnTerms() {
  if (!TellIfOffline()) Of<WebView>().Show(UrlLink::termsOfService);
}

void BlockPlayerScript::OnContact() {
  if (TellIfOffline()) return;
  // Closes first, so the popup doesn't lie over the contact page. BlockedPlayer makes that page
  // preselect the account issue.
  Close();
  ContactUsScreen::Open(ContactUsScreen::PopUpAt::BlockedPlayer);
}

void AccountBlockedDelPopUp::OnCreate() {
  BlockPlayerScript::OnCreate();
  // This class doesn't descend from DeletionPopup, so it sets `shown` itself and clears it in
  // OnClose().
  AccountDeleteHandler::Instance()->shown = this;
}

void AccountBlockedDelPopUp::OnClose() {
  if (!InternetReachability::Instance()->IsReachable())
    return ToastManager::Instance()->ShowConnectionToast();
  AccountDeleteHandler::Instance()->shown = nullptr;
  Close();
  AccountDeleteHandler::Instance()->LogoutClicked();
}

void AccountLinked_PopUp::OnCreate() {
  AccountPopup::OnCreate();
  Btn_Continue->onClick += Handler(this, &AccountLinked_PopUp::BtnAct_Continue);
  auto signIn = SocialSignIn::Offered();
  // Example: Facebook offered while Apple is signed in names "Apple"; every other combination
  // names "Google".
  bool isApple = signIn && signIn->provider == ELoginType::FACEBOOK && IsSignedIn(ELoginType::APPLE);
  descriptionText->SetTerm("ui.account.linked-text", {isApple ? "Apple" : "Google"});
}
void AccountLinked_PopUp::OnEnable() {
  // While this is set, a failed authentication forgets the account and opens the login screen
  // instead of signing in again by provider.
  Of<AccountNotices>().isAccountLinked = true;
}
void AccountLinked_PopUp::OnDisable() {
  Of<AccountNotices>().isAccountLinked = false;
}

void AccountLinked_PopUp::OnBack() {
  // Going back declines: the offer is dropped, not kept for later.
  if (auto signIn = SocialSignIn::Offered()) signIn->DropOffer();
  Close();
}

void AccountLinked_PopUp::BtnAct_Continue() {
  if (TellIfOffline()) return;
  // Fetched before the popup closes. If the offer is gone by now, closing is all that happens.
  auto signIn = SocialSignIn::Offered();
  Close();
  if (!signIn) return;
  signIn->AcceptOffer();
  SocialSignIn::CombineWithFacebook();
  LoginManager::Instance()->UpdateProfileOnServer();
  LoginManager::Instance()->LoginClicked();
}
