#include "store/ShopPurchases.h"

#include <algorithm>
#include <set>

#include "account/LoginManager.h"
#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/FailedRequest.h"
#include "app/LocalizationManager.h"
#include "app/OfPlayer.h"
#include "app/SceneTransition.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/ToastManager.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "phone/PhoneShop.h"
#include "store/BoughtPopup.h"
#include "store/OpenPurchase.h"

COMPONENT(ShopPurchases);

namespace {

constexpr double kTellsAgain = 10;  // seconds

// Of which the server is told just now, by their tokens.
struct ToldPurchases {
  std::set<std::string> tokens;
};
std::set<std::string>& Told() {
  return OfPlayer<ToldPurchases>().tokens;
}

// Where there is room for what comes of it, which would go with a scene that is being left.
bool HasRoom() {
  if (!SceneTransition::Instance()->IsSceneReady()) return false;
  return IsIn(EScene::Menu) || IsIn(EScene::Map) || IsIn(EScene::Ludo);
}

// There is only one of it, so that nobody pays for a second while the first is on its way.
bool IsPaidFor(const std::string& productId) {
  auto open = OpenPurchases::OfThisPlayer();
  return productId == kNoAdsProduct && std::ranges::count(open, productId, &OpenPurchase::productId) > 0;
}

void SayItIsOnItsWay() {
  ToastManager::Instance()->ShowToast(LocalizationManager::Instance()->GetTerm("store.on-its-way"));
}

void SayItFailed(const char* why) {
  auto flow = ScreenFlow::Instance();
  if (auto popup = flow ? flow->ShowPopup(EPopup::IAPFAILED) : nullptr)
    popup->FindBelow("message")->Get<::Text>()->SetTerm(why);
}

}  // namespace

// Whoever comes home, wherever from, has a fresh profile.
void ShopPurchases::OnStart() {
  LoginManager::Instance()->onProfile += Handler(this, &ShopPurchases::SendOpen);
}

void ShopPurchases::Buy(const std::string& productId, const std::string& name, HandlerOf<> over) {
  if (TellIfOffline()) return over();
  if (IsPaidFor(productId)) {
    SayItIsOnItsWay();
    SendOpen();
    return over();
  }
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::in_app_purchase_initiate, productId);
  auto& shop = Of<PhoneShop>();
  shop.secret = CBestHttpNetworkManager::Instance()->Secrets().m_ClientSecret;
  std::string buyer = ThePlayer().UserId();
  shop.Buy(productId, name, [=, this](PhoneShop::Outcome outcome, const std::string& token) {
    if (outcome == PhoneShop::Outcome::Failed) SayItFailed("store.failed-text");
    if (outcome != PhoneShop::Outcome::Paid) return over();
    OpenPurchase purchase{{productId, token}, buyer};
    OpenPurchases::Keep(purchase);
    // The session may have ended under the shop's page: then it waits for whoever has paid.
    if (buyer != ThePlayer().UserId()) return over();
    Send(purchase, true, over);
  });
}

void ShopPurchases::SendOpen() {
  if (!HasRoom()) return;
  for (auto& purchase : OpenPurchases::OfThisPlayer()) Send(purchase, false);
}

// The server books each once, and answers alike whenever it is told of it.
void ShopPurchases::Send(const OpenPurchase& purchase, bool isNew, HandlerOf<> over) {
  if (!Told().insert(purchase.purchaseToken).second) return over();
  auto booked = [=, this](const CRestResponse& reply) {
    Told().erase(purchase.purchaseToken);
    OpenPurchases::Forget(purchase);
    BoughtPopup::Show(reply.As<BookedPurchase>());
    LoginManager::Instance()->GetUserProfile();  // there may be another offer now, and no ads
    over();
  };
  auto failed = [=, this](const CRestErrorResponse& reply) {
    Told().erase(purchase.purchaseToken);
    over();
    if (IsRefused(reply)) {
      OpenPurchases::Forget(purchase);
      return SayItFailed("store.refused-text");
    }
    if (isNew) SayItIsOnItsWay();
    CancelCalls(&ShopPurchases::SendOpen);
    CallLater(kTellsAgain, &ShopPurchases::SendOpen);
  };
  RestAPI::Call(NetworkConstant::bookPurchase, "POST", static_cast<const ShopPurchase&>(purchase),
                {this, booked}, {this, failed});
}
