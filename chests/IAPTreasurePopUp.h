#pragma once

#include "engine/ui/Button.h"

class GenericEconomyHeaderController;
class TreasureSlot;

// The treasure event: a map with a row of gifts. The first one can be taken, then the others move up, and a
// new one comes to the end.
class IAPTreasurePopUp : public Component {
 public:
  TEMPLATE_FIELDS(slot, slotPoses, slots, endTimeText, Img_Header, speech, way, over, closeBtn)

 private:
  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;
  void FetchSlotData();
  TreasureSlot& CreateNewSlot(size_t place);
  void SayWhatComesFirst();
  void FreeClaim();
  void Claim();
  void OnClaimed(bool isClaimed);
  void OnLanded() { hasLanded = true; }
  Routine MoveSlots();

  std::string slot;                                 // the template of one
  std::vector<Ref<SceneObject>> slotPoses;          // along the way
  std::vector<Ref<TreasureSlot>> allTreasureSlots;  // the first one first
  bool isAsked = false;                             // the first one was tapped
  bool isBusy = false;                              // with a claim, until all of it has landed
  bool hasLanded = false;                           // all of the last gift
  Ref<GenericEconomyHeaderController> header;
  Ref<SceneObject> slots, way, over;
  Ref<::Text> endTimeText, speech;
  Ref<Image> Img_Header;
  Ref<Button> closeBtn;
};
