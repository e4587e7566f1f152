/*
 * Fills the greeting of a new item, shows it with movement and sound, and passes a tap on either
 * button to `onClick`.
 */
#include "items/NewItem.h"

#include "app/ConfiguredWords.h"
#include "app/SoundManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Animator.h"
#include "items/ItemRecords.h"

COMPONENT(NewItem);

void NewItem::OnCreate() {
  for (auto& button : {area, okBtn}) button->onClick += {this, [this] { onClick(); }};
}

void NewItem::Greet(EquipmentItemType kind, const EquipmentItemData& item) {
  cardPreview->Show(kind, item.id);
  cardPreview->SetVFX(true);
  // Podium and rarity text follow the same tier: a rare item takes "items/podium-rare" and
  // "card.rare".
  podium->SetArt("items/podium-" + item.Rarity());
  textName->Set(ConfiguredWords(item.title));
  textRarity->SetTerm("card." + item.Rarity());
  Object().Show();
  Get<Animator>()->Play("Comes");
  PlaySound(EGameSfx::LEVEL_UP_SCREEN);
}
