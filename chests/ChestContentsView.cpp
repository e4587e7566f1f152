/*
 * Fills the view of a chest's possible contents. SetUI writes the range of cards, then looks up an
 * entry for each guaranteed row and each currency row, and hides the rows without one. The place
 * of a row in its list decides which tier or currency it stands for, so the order in the template
 * matters.
 */
#include "chests/ChestContentsView.h"

#include <algorithm>

#include "app/NumberText.h"
#include "chests/ChestRecords.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"

COMPONENT(ChestContentsView);

std::string ChestContentsView::GetRangeValue(const std::vector<int>& range) {
  if (range.empty()) return "";
  return range.front() == range.back() ? NumberText(range.front())
                                       : NumberText(range.front()) + "-" + NumberText(range.back());
}

void ChestContentsView::SetUI(const GACHA::ChestContents& contents) {
  cardsReward->Set("x" + GetRangeValue(contents.CCR));
  // The text is made only for an entry that was found, as the end must not be dereferenced.
  auto show = [](SceneObject& row, const auto& found, const auto& end, auto&& textOf) {
    row.SetShown(found != end);
    if (found != end) row.GetBelow<::Text>()->Set(textOf(*found));
  };
  // Rows start at tier 1: row 0 looks for CardTier(1), row 1 for CardTier(2).
  for (size_t i = 0; i < GauranteedRewards.size(); ++i)
    show(*GauranteedRewards[i],
         std::ranges::find(contents.GC, CardTier(i + 1), &GACHA::GuaranteedRewardInfo::CT), contents.GC.end(),
         [](auto& sure) { return std::to_string(sure.CO); });
  for (size_t i = 0; i < currencyRewards.size(); ++i) {
    // Here the row's index is the currency itself, with no shift.
    auto currency = GACHA::CurrencyType(i);
    currencyRewards[i]->FindBelow("icon")->Get<Image>()->SetArt(ArtOf(currency));
    show(*currencyRewards[i], std::ranges::find(contents.CR, currency, &GACHA::CurrencyRewardInfo::CUT),
         contents.CR.end(), [](auto& money) { return GetRangeValue(money.AR); });
  }
  GauranteedTextObject->SetShown(!contents.GC.empty());
}
