#pragma once

#include "base/Record.h"
#include "city/StructureController.h"

struct BusinessData;
struct BusinessUserData;

// How far a business is, and so what of it stands on the map.
enum class StructureState {
  Unbuilt,
  ClearGround,
  OpenForConstruction,
  UnderConstruction,
  Reveal,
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

 private:
  void SayProgress(SceneObject& sign, const BusinessUserData& progress);

  StructureState state = StructureState::Unbuilt;
};
