/*
 * Sends two debug requests through ChestRequests and changes no slot itself: it only reads the
 * slots as last told to pick whose time is cut.
 */
#include "app/OfPlayer.h"
#include "chests/ChestRequests.h"
#include "chests/ChestSlots.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"

// For developers: a chest, and an hour off all that hatch.
class ChestTools : public Component {
 public:
  TEMPLATE_FIELDS(btnChest, btnHour)

 private:
  void OnCreate() override {
    btnChest->onClick += {this, [] { ChestRequests::Instance()->AssignChestForDebug(); }};
    btnHour->onClick += {this, [] {
                           // Looked up at the tap, so the states are those of that moment; chests
                           // that aren't hatching are passed over.
                           auto& slots = OfPlayer<ChestSlots>();
                           for (auto& chest : slots.told.SS.S)
                             if (slots.StateOf(chest) == GACHA::ChestState::HATCHING)
                               ChestRequests::Instance()->ReduceTimeForDebug(chest._id, 3600);
                         }};
  }
  Ref<Button> btnChest, btnHour;
};
COMPONENT(ChestTools);
