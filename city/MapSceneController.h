#pragma once

#include <memory>

#include "city/TouchGestureController.h"
#include "engine/core/Operation.h"
#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"

class StructureController;
class BankController;
class BusinessController;
class ShipController;
class CityClouds;

// The map: the player's city with its businesses, its bank and the ship, as far as they are built. What is
// new since their last visit plays there, one after the other, as soon as they look at it.
class MapSceneController : public Singleton<MapSceneController> {
 public:
  void OnClickBack();
  // While anything plays on the map that the player is to see, nothing of it can be tapped and the back key
  // does nothing: `auto held = map->Hold();` locks it for as long as `held`, or another one, stands. A tap
  // hurries all that plays.
  using Held = std::shared_ptr<void>;
  [[nodiscard]] Held Hold();
  bool IsHeld() const { return !held.expired(); }
  bool IsLookedAt() const;  // nothing plays there, and nothing lies over it
  Event<bool> onHold;       // locked, or free again

  // Moves the view to that structure.
  Routine LookAt(const StructureController& structure);
  void LookAtAll();
  // Opens what the player has come for, if anything: see `CityPlans`.
  void OpenPlanned();

  Ref<BankController> bankController;
  Ref<BusinessController> curBusinessController;  // the one that the player is building
  Ref<ShipController> shipController;
  Ref<CityClouds> clouds;
  Ref<SceneObject> mapGrid;
  Ref<TouchGestureController> touchGestureControllerRef;
  Ref<Button> raycastBlockerCanvas;
  TEMPLATE_FIELDS(mapGrid, touchGestureControllerRef, raycastBlockerCanvas)

 private:
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDestroy() override;
  void CreateMap();
  void CreateAllBusinesses(SceneObject& city);
  void ShowHeld(bool on);
  Routine PartClouds();
  Routine PlayMoments();
  Routine GreetNewcomer();

  std::weak_ptr<void> held;
  double heldAt = 0;                         // the game's time
  Ref<BusinessController> finishedBusiness;  // to be revealed
};
