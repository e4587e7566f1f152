#pragma once

#include "app/Singleton.h"
#include "city/TouchGestureController.h"
#include "engine/ui/Button.h"

struct BusinessData;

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

// The screens of the map, by their places in its list.
enum class MapScreens { MainMapScreen = 0, BuildBankPopup = 1, BankPopUp = 10 };

// The map: the player's city with its businesses, its bank and the ship, as far as they are built.
class MapSceneController : public Singleton<MapSceneController> {
 public:
  static StructureState StateOf(const BusinessData& business);
  void OnClickBack();

  Ref<SceneObject> mapGrid;
  Ref<TouchGestureController> touchGestureControllerRef;
  Ref<Button> btnHome;
  TEMPLATE_FIELDS(mapGrid, touchGestureControllerRef, btnHome)

 private:
  void OnInstance() override;
  void OnStart() override;
  void OnFrame() override;
  void CreateMap();
  void CreateAllBusinesses(SceneObject& city);
  void CreateBank(SceneObject& city);
  void ShowBank();
  void OnClickBank();
  void CreateShip(SceneObject& city);

  Ref<SceneObject> bank;
};
