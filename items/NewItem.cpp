#include "items/NewItem.h"

#include <algorithm>

#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "items/ItemRecords.h"

COMPONENT(NewItem);

void NewItem::OnCreate() {
  for (auto& button : {area, okBtn}) button->onClick += {this, [this] { onClick(); }};
}

void NewItem::Greet(EquipmentItemType kind, const EquipmentItemData& item) {
  constexpr const char* rarities[] = {"standard", "rare", "epic"};
  std::string rarity = rarities[std::clamp(item.card, 0, 2)];
  cardPreview->Show(kind, item.id);
  cardPreview->SetVFX(true);
  podium->SetArt("items/podium-" + rarity);
  textName->SetTerm(item.title);
  textRarity->SetTerm("card." + rarity);
  Object().Show();
  Get<Animator>()->Play("Comes");
  PlaySound(EGameSfx::LEVEL_UP_SCREEN);
}
