/*
 * Lays an item's moving effect over the object that shows it, and sets a frame's art together with
 * its effect.
 */
#include "items/ItemEffect.h"

#include "app/ChestRewards.h"
#include "app/ItemArt.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"

void ShowItemEffect(SceneObject& over, EquipmentItemType kind, int id) {
  std::string effect = EffectOf(kind, id);
  for (auto& child : over.Children()) {
    if (!child->Name().starts_with("Effect") && !child->Name().ends_with(".prefab(Clone)")) continue;
    // The right effect is left running and doesn't start over.
    if (child->Is(effect)) return;
    child->DestroyNow();
  }
  // Empty for an item without an effect: the old one has gone and nothing follows.
  if (!effect.empty()) Of<Templates>().Copy(effect, over);
}

void ShowFrame(Image& frame, int frameId, EColor seat) {
  ShowFrame(frame, frameId, ArtNameOf(seat));
}

void ShowFrame(Image& frame, int frameId, const std::string& plain) {
  frame.SetArt(FrameArt(frameId, plain));
  ShowItemEffect(frame.Object(), EquipmentItemType::FRAME, frameId);
}
