/*
 * Fills a banner from its type and contents, then has the Banner beside it restart its time if it
 * is already seen.
 */
#include "menu/InGameNotificationUI.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/NumberText.h"
#include "engine/template/Templates.h"

COMPONENT(InGameNotificationUI);

namespace {

struct Look {
  const char *art, *header, *description;  // a description of its own stands in the contents' name
};
// Indexed by Notification_Type, so the rows must keep the order of that enum: XP_LEVEL_UP is 5 and
// finds "icons/xp".
constexpr Look kLooks[] = {
    {"icons/info", "", ""},        {"icons/goals", "712", ""},     {"icons/goals", "711", ""},
    {"chests/stop", "717", "723"}, {"chests/stop", "718", "724"},  {"icons/xp", "715", "721"},
    {"icons/star", "713", "720"},  {"icons/shield", "714", "719"}, {"icons/bank", "716", "722"}};

}  // namespace

void InGameNotificationUI::Show(Notification_Type of, const BannerContents& contents) {
  auto& [name, value, target, reached] = contents;
  type = of;
  auto& look = kLooks[size_t(type)];
  Icon->SetArt(look.art);
  off->SetShown(type == Notification_Type::Shield);
  Header->SetTerm(look.header);
  if (name.empty())
    Description->SetTerm(look.description, {value});
  else
    Description->Set(name);
  Text_Level->Set(value > 0 ? std::to_string(value) : "");
  // Both must be above 0, which also rules out a division by zero. 3 of 12 fills 0.25, and 14 of
  // 12 stops at 1.
  bool hasProgress = reached > 0 && target > 0;
  progress->SetShown(hasProgress);
  if (hasProgress) Slider_Progress->SetFill(std::min(1.f, float(reached) / float(target)));
  Text_Progress->Set(fmt::format("{} / {}", NumberText(reached), NumberText(target)));
  Get<Banner>()->Refresh();
}
