#pragma once

#include "engine/ui/Button.h"
#include "items/CardPreview.h"
#include "net/ProfileRecords.h"

// Who a player is, what they have done and what they wear, for the own profile as for that of somebody at the
// table: <use template="ProfilePanel"/>.
class ProfilePanel : public Component {
 public:
  // The player at this device, as far as the game knows them without asking.
  static GetUserProfile::Data OwnProfile();
  // The share of won matches in per cents; one right in the middle goes to the even neighbour.
  static int WinPercentage(int won, int matches);

  void Show(const GetUserProfile::Data& player);
  // Until the server has told the rest.
  void ShowOnlyWho(const GetUserProfile::Data& player);
  void ShowWaiting(bool on) { profileLoader->SetShown(on); }

  Ref<Button> btnEdit, btnBadge;
  TEMPLATE_FIELDS(btnEdit, btnBadge, more, profileImage, frame, playerName, playerId, countryFlag, level_2,
                  xpBar, imgXpFillBar, xpValues, profileLoader, details, cityStars, BadgeIcon, badgeName,
                  winRing, winPercentage, totalMatchWon, won2p, won4p, winStreak, bestWinStreak,
                  tokenCaptured, totalWinBricks, DiceBgFrame, DiceImage, diceLevelText, DiceMainText,
                  DiceSubText, coinScale, XpScale, RaidScale, TokensBgFrame, tokens, TokenMainText,
                  TokenSubText, tooltipButtons, panelTooltips)

 private:
  void OnCreate() override;
  void OnDisable() override { HideTooltips(); }
  void ShowRest(bool isKnown);
  void ShowDeeds(const GetUserProfile::Data& player);
  void ShowBadge(int badge);
  void ShowGear(const EquippedItems& worn);
  void OpenTooltip(size_t which);
  void HideTooltips();

  Ref<Image> profileImage, frame, imgXpFillBar, BadgeIcon, winRing, DiceBgFrame, TokensBgFrame;
  Ref<::Text> playerName, playerId, countryFlag, level_2, xpValues, cityStars, badgeName, winPercentage,
      totalMatchWon, won2p, won4p, winStreak, bestWinStreak, tokenCaptured, totalWinBricks, diceLevelText,
      DiceMainText, DiceSubText, TokenMainText, TokenSubText;
  Ref<SceneObject> more, xpBar, profileLoader, details;
  Ref<CardPreview> DiceImage, tokens;
  std::vector<Ref<Shade>> coinScale, XpScale, RaidScale;  // how much the dice add, of 12
  std::vector<Ref<Button>> tooltipButtons;
  std::vector<Ref<SceneObject>> panelTooltips;  // in the order of their buttons
};
