#pragma once

#include "base/Record.h"
#include "city/MapRecords.h"
#include "city/StructureController.h"

// How far a business is, and so what of it stands on the map.
enum class StructureState {
  Unbuilt,              // in ruins
  ClearGround,          // these are being cleared away
  OpenForConstruction,  // a plot with its sign
  UnderConstruction,
  Reveal,  // finished, which the map hasn't shown yet
  Finished,
  NotAvailable
};
ENUM_NAMES(StructureState, Unbuilt, ClearGround, OpenForConstruction, UnderConstruction, Reveal, Finished,
           NotAvailable)

// A business on the map. The one that the player is building opens by a tap.
class BusinessController : public StructureController {
 public:
  static StructureState StateOf(const BusinessData& business);

  void Init(const BusinessData& business);
  void OnClickStructure() override;
  void LoadScene();

  // Its ruins make room for its plot, once it is its turn.
  bool IsToBeCleared() const { return state == StructureState::Unbuilt; }
  Routine ClearGround();
  bool IsToBeRevealed() const { return state == StructureState::Reveal; }
  // It has just been finished. The last one of a city leads to that city's celebration.
  Routine PlayRevealAnimation();

 private:
  bool IsBeingBuilt() const {
    return state == StructureState::OpenForConstruction || state == StructureState::UnderConstruction;
  }
  void ShowState();
  void SayProgress(SceneObject& sign, const BusinessUserData& progress);

  BusinessData businessData;
  StructureState state = StructureState::Unbuilt;
  Ref<SceneObject> clouds;  // hide it until it is revealed
};
