/*
 * Tells the player what is missing and leads to more of it, in two popups that share one table of
 * texts and icons. The static Show opens a popup and hands the missing currency to CurrencyType,
 * which sets texts, buttons and panel height. One popup shows the ways that bring that currency;
 * the other walks a ranked list and offers the first that fits. Taps on a way or on buying go
 * through CurrencyWays, and a refusal leaves the popup open; free energy is claimed by an event
 * instead.
 */
#include "menu/InsufficientPopups.h"

#include "ads/analytics/FirebaseAnalyticEvents.h"
#include "app/EventKeys.h"
#include "app/EventManager.h"
#include "app/GameConfig.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "menu/CurrencyWays.h"
#include "net/PlayerProfile.h"

COMPONENT(InsufficientCurrencyPopup);
COMPONENT(InsufficientPopup);

namespace {

using enum InsufficientCurrencyType;

// Both are taken off the full panel height, so they have to match the layout of the templates.
constexpr float kRow = 256, kButton = 200;  // what a panel saves without one

// The key goes into analytics names, and title, text and buy are terms for SetTerm. A null buy
// hides the buy button, so test it before use.
struct Face {
  const char *key, *art, *title, *text, *buy;
};
// FaceOf picks a row by the number of the enum value, so the rows must stand in the order of
// InsufficientCurrencyType, and a new currency needs a row here.
constexpr Face kFaces[] = {
    {"coins", "icons/coin", "478", "479", "449"},
    {"gems", "icons/gem", "480", "481", "484"},
    {"energy", "icons/energy", "482", "495", "483"},
    {"bricks", "icons/brick", "485", "486", nullptr},  // those can't be bought
};
const Face& FaceOf(InsufficientCurrencyType missing) {
  return kFaces[int(missing)];
}

// Perhaps there is some left, but not enough.
const char* TitleOf(InsufficientCurrencyType missing) {
  // With 3 energies left the title is "670"; with 0 it is "482" from the table. Other currencies
  // keep their own title whatever is left.
  bool isSomeLeft = missing == Energy && ThePlayer().energies > 0;
  return isSomeLeft ? "670" : FaceOf(missing).title;
}

// Which ways bring what.
bool LeadsTo(Options way, InsufficientCurrencyType missing) {
  // Bricks come from PlayLudo alone, and coins from everything but PlayLudo. Gems come only by the
  // default ways, energy by those and PlayLudo.
  switch (way) {
    case Options::PlayLudo:
      return missing == Bricks || missing == Energy;
    case Options::BankCollection:
    case Options::RaidNeighbours:
      return missing == Coins;
    default:
      return missing != Bricks;
  }
}

void Label(Button& button, const char* term) {
  button.Object().FindBelow("label")->Get<::Text>()->SetTerm(term);
}

// The player goes where it led them, and leaves what they were short for as well.
void CloseWithOneBelow(Component& popup) {
  // The popup below goes first, while this one still stands on top of it; then this one closes
  // itself through its linker.
  ScreenFlow::Instance()->closePrevPopup();
  popup.Get<PopupLinker>()->CurrentPopupClose(popup.Object());
}

}  // namespace

// --- All ways ---

void InsufficientCurrencyPopup::Show(InsufficientCurrencyType missing) {
  if (auto popup =
          ScreenFlow::Instance()->ShowPopup<InsufficientCurrencyPopup>(EPopup::INSUFFICIENT_CURRENCY_POPUP))
    popup->CurrencyType(missing);
}

void InsufficientCurrencyPopup::OnCreate() {
  // Read before CurrencyType shrinks the panel for the first time. Each later size is worked out
  // from this height, so repeated calls don't add up.
  height = panel->Size().y;
  btn_Buy->onClick += {this, [this] { OnClick_Go(Options::Store); }};
  // The place in allOptions() becomes the Options value: toGoals is 0, toRaid is 5. Reordering
  // either one alone would send buttons to the wrong places.
  int way = 0;
  for (auto& button : allOptions())
    button->onClick += {this, [this, way = Options(way++)] { OnClick_Go(way); }};
  CurrencyType(currentCurrencyType);
}

void InsufficientCurrencyPopup::CurrencyType(InsufficientCurrencyType missing) {
  currentCurrencyType = missing;
  const Face& face = FaceOf(missing);
  title->SetTerm(TitleOf(missing));
  icon_Currency->SetArt(face.art);
  btn_Buy->Object().SetShown(face.buy != nullptr);
  if (face.buy) Label(*btn_Buy, face.buy);
  int way = 0;
  for (auto& button : allOptions()) {
    // A way that can't bring this currency is hidden; one that could but is closed now stays in
    // sight, unusable.
    button->Object().SetShown(LeadsTo(Options(way), missing));
    button->SetUsable(CurrencyWays::IsOpen(Options(way), missing));
    ++way;
  }
  // For bricks the buy button saves 200, and one empty row saves 256 more, so the panel loses 456.
  // The buttons must be shown or hidden before this, since the rows look at their children.
  float spare = face.buy ? 0 : kButton;
  for (auto& row : {rewards, play}) {
    bool isNeeded = std::ranges::any_of(row->Children(), &SceneObject::IsShown);
    row->SetShown(isNeeded);
    if (!isNeeded) spare += kRow;
  }
  panel->SetSize({panel->Size().x, height - spare});
}

void InsufficientCurrencyPopup::OnClick_Go(Options way) {
  // The currency goes along, as the store needs to know what is wanted. On a refusal nothing is
  // logged.
  if (!CurrencyWays::Go(way, currentCurrencyType)) return;
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::out_of_currency, currentCurrencyType, way);
  Close();
}

void InsufficientCurrencyPopup::Close() {
  CloseWithOneBelow(*this);
}

// --- The best way ---

struct InsufficientPopup::Offer {
  const char* name;  // for the analytics
  Options way;
  const char *text, *label, *icon;
  const char* claims = nullptr;  // the free energy first, to do this with it
  // Empty for an offer that holds everywhere; otherwise the offer counts only when the popup was
  // opened from that place.
  std::optional<popuplistForInsufficient> from = {};
};

// The best first.
const InsufficientPopup::Offer InsufficientPopup::offers[] = {
    {"city_popup", Options::BankCollection, "496", "257", "icons/bank"},
    {"raid_popup", Options::RaidNeighbours, "498", "701", "icons/sword"},
    {"startmilestone_popup", Options::StarMilestone, "499", "home.stars", "icons/star"},
    {"dailygoal_popup", Options::DailyGoal, "500", "home.goals", "icons/goals"},
    {"rv_popup", Options::RewardedVideo, "502", "450", "icons/video"},
    {"bank_free_popup", Options::BankCollection, "504", "257", "icons/bank", "gotocity"},
    {"raid_free_popup", Options::RaidNeighbours, "506", "701", "icons/sword", "gotoship"},
    {"bank_free_popup", Options::BankCollection, "504", "ui.collect", "icons/bank", "collect",
     popuplistForInsufficient::bank},
    {"raid_free_popup", Options::RaidNeighbours, "506", "701", "icons/sword", "raid",
     popuplistForInsufficient::raid},
    {"shield_free_popup", Options::BankCollection, "494", "451", "icons/shield", "hirepolice",
     popuplistForInsufficient::shield},
    {"playludo_popup", Options::PlayLudo, "486", "448", "dice/face-6"},
};

void InsufficientPopup::Show(InsufficientCurrencyType missing, popuplistForInsufficient from) {
  // Whoever has all that the game gives isn't short of it, and only wants to see what the store has.
  if (missing == Energy && ThePlayer().energies >= TheConfig().start.maxenergy) {
    // The popup that stands open closes only if buying went ahead; this one is never opened here.
    if (CurrencyWays::Buy(missing)) ScreenFlow::Instance()->closeLastPopup();
    return;
  }
  auto popup = ScreenFlow::Instance()->ShowPopup<InsufficientPopup>(EPopup::INSUFFICIENT);
  if (!popup) return;
  popup->CurrencyType(missing, from);
  const char* key = FaceOf(missing).key;
  // With a best way this is its name, such as "playludo_popup"; without one it is made from the
  // currency, as in "coins_popup".
  std::string way = popup->best ? popup->best->name : fmt::format("{}_popup", key);
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::bankruptcy_popup_shown,
                                   fmt::format("{}_{}_{}", NameOf(from), way, key));
}

void InsufficientPopup::OnCreate() {
  height = panel->Size().y;
  btnGo->onClick += Handler(this, &InsufficientPopup::OnGo);
  btnBuy->onClick += Handler(this, &InsufficientPopup::OnclickBuy);
  CurrencyType(missing, selectedPopup);
}

const InsufficientPopup::Offer* InsufficientPopup::Best() const {
  if (IsIn(EScene::Ludo)) return nullptr;  // nobody is led away from a match
  auto& profile = ThePlayer();
  // The first offer that passes wins, so the order of the table is the ranking. With coins missing
  // and 0 energies, "city_popup" and "raid_popup" fall through even when open, and the search goes
  // on to the stars.
  for (auto& offer : offers) {
    bool isCity = offer.way == Options::BankCollection || offer.way == Options::RaidNeighbours;
    if (offer.from) {  // only energy is missing, and where it is needed it is given
      if (missing == Energy && offer.from == selectedPopup && profile.claimFreeEnergy) return &offer;
      continue;
    }
    if (!LeadsTo(offer.way, missing) || !CurrencyWays::IsOpen(offer.way, missing)) continue;
    // LeadsTo lets PlayLudo pass for energy too, but this popup proposes a match only for bricks.
    if (offer.way == Options::PlayLudo && missing != Bricks) continue;
    if (!CurrencyWays::IsBuilt(offer.way)) continue;
    // Bank and raid cost energy: a plain offer needs some in hand, one with claims needs the free
    // energy still to be had. Other ways skip this test.
    bool canPay = offer.claims ? profile.claimFreeEnergy : profile.energies > 0;
    if (!isCity || canPay) return &offer;
  }
  return nullptr;
}

void InsufficientPopup::CurrencyType(InsufficientCurrencyType currencyType, popuplistForInsufficient from) {
  missing = currencyType;
  selectedPopup = from;
  // Best() reads missing and selectedPopup, so both are set before it. The result points into the
  // static table and needs no freeing.
  best = Best();
  const Face& face = FaceOf(missing);
  title->SetTerm(TitleOf(missing));
  currency->SetArt(face.art);
  description->SetTerm(best ? best->text : face.text);
  btnGo->Object().SetShown(best != nullptr);
  if (best) {
    Label(*btnGo, best->label);
    btnGo->Object().FindBelow("icon")->Get<Image>()->SetArt(best->icon);
  }
  btnBuy->Object().SetShown(face.buy != nullptr);
  if (face.buy) Label(*btnBuy, face.buy);
  // Bricks have no buy button and coins during a match have no best way; either leaves one button,
  // and the panel is 200 lower.
  panel->SetSize({panel->Size().x, height - (best && face.buy ? 0 : kButton)});
}

void InsufficientPopup::OnGo() {
  if (!best) return;
  if (best->claims) {
    // It closes once the energy has come.
    EventManager::Instance()->ExecuteEvent(EClientEvent::CLAIM_FREE_ENERGY, best->claims);
  } else {
    // A refused way leaves the popup open and skips both events below.
    if (!CurrencyWays::Go(best->way)) return;
    Close();
  }
  if (missing == Bricks)
    FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::out_of_currency, missing, best->way);
  FirebaseAnalyticEvents::LogEvent(
      ANALYTIC_EVENTS::bankruptcy_popup_click,
      fmt::format("{}_{}_click_{}", NameOf(selectedPopup), best->name, FaceOf(missing).key));
}

void InsufficientPopup::OnclickBuy() {
  if (!CurrencyWays::Buy(missing)) return;
  FirebaseAnalyticEvents::LogEvent(ANALYTIC_EVENTS::in_app_purchase_initiate,
                                   fmt::format("banckruptcy_popup_{}_click", FaceOf(missing).key));
  Close();
}

void InsufficientPopup::Close() {
  CloseWithOneBelow(*this);
}
