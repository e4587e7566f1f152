#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "net/Currencies.h"

// Where the player was when something was missing.
enum class popuplistForInsufficient {
  lobby,
  restore,
  raid,
  shield,
  bank,
  goal_reset,
  new_goal,
  build,
  undo,
  banckruptcy_popup
};
ENUM_NAMES(popuplistForInsufficient, lobby, restore, raid, shield, bank, goal_reset, new_goal, build, undo,
           banckruptcy_popup)

// Something is missing, and here are all ways to more of it: in colour those that are open now.
//
//   InsufficientCurrencyPopup::Show(InsufficientCurrencyType::Coins);
class InsufficientCurrencyPopup : public Component {
 public:
  static void Show(InsufficientCurrencyType missing);
  TEMPLATE_FIELDS(panel, title, icon_Currency, rewards, play, toGoals, toStars, toVideos, toLudo, toBank,
                  toRaid, btn_Buy)

 private:
  void OnCreate() override;
  void CurrencyType(InsufficientCurrencyType missing);
  void OnClick_Go(Options way);
  void Close();
  std::array<Ref<Button>, 6> allOptions() const {  // by their numbers
    return {toGoals, toStars, toVideos, toLudo, toBank, toRaid};
  }

  InsufficientCurrencyType currentCurrencyType = InsufficientCurrencyType::Coins;
  Ref<::Text> title;
  Ref<Image> icon_Currency;
  Ref<SceneObject> panel, rewards, play;  // the last two are the rows of the options
  float height = 0;                       // of the panel, when both are needed
  Ref<Button> toGoals, toStars, toVideos, toLudo, toBank, toRaid, btn_Buy;
};

// The same in one sentence, with the best way of all.
//
//   InsufficientPopup::Show(InsufficientCurrencyType::Bricks, popuplistForInsufficient::build);
class InsufficientPopup : public Component {
 public:
  static void Show(InsufficientCurrencyType missing, popuplistForInsufficient from);
  TEMPLATE_FIELDS(panel, title, currency, description, btnGo, btnBuy)

 private:
  // A way, or the energy that the server gives before it.
  struct Offer;
  void OnCreate() override;
  void CurrencyType(InsufficientCurrencyType missing, popuplistForInsufficient from);
  const Offer* Best() const;
  void OnGo();
  void OnclickBuy();
  void Close();

  static const Offer offers[];
  InsufficientCurrencyType missing = InsufficientCurrencyType::Coins;
  popuplistForInsufficient selectedPopup = popuplistForInsufficient::lobby;
  const Offer* best = nullptr;
  Ref<::Text> title, description;
  Ref<Image> currency;
  Ref<SceneObject> panel;
  float height = 0;  // of the panel, with both buttons
  Ref<Button> btnGo, btnBuy;
};
