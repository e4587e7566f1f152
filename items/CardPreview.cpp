/*
 * Draws an item by its kind and id, with a face inside it for frames and for some avatars.
 */
#include "items/CardPreview.h"

#include "app/ChestRewards.h"
#include "app/ItemArt.h"
#include "app/PlayerPictures.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"

COMPONENT(CardPreview);

// How large a face is behind what goes round it.
constexpr float kInFrame = 0.66f, kInRim = 0.84f;

void CardPreview::Show(EquipmentItemType of, int which) {
  // Stops the old item's effect while `kind` still names it.
  SetVFX(false);
  kind = of;
  id = which;
  std::string art = ItemArt(kind, id);
  bool isFrame = kind == EquipmentItemType::FRAME;
  // An avatar whose art lies outside "items/" goes into `face`, with a rim as the picture around
  // it.
  bool isFace = kind == EquipmentItemType::AVATAR && !art.starts_with("items/");
  picture->SetArt(isFace ? "items/rim" : art);
  face->Object().SetShown(isFrame || isFace);
  face->Object().SetScale(isFrame ? kInFrame : kInRim);
  if (isFace)
    face->SetArt(art);
  else if (isFrame)
    SetPlayerProfilePic(*face);
}

void CardPreview::SetVFX(bool on) {
  // The plain things have none.
  ShowItemEffect(picture->Object(), kind, on ? id : 0);
}
