#pragma once

#include <string>
#include <vector>

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

struct CityData;

enum class CITY_STATUS { LOCK, OPEN, COMPLETE };
ENUM_NAMES(CITY_STATUS, LOCK, OPEN, COMPLETE)

// A city in the book of cities: how far it is built, the chest that finishing it brings, and the road to the
// next one.
class CityScript : public Component {
 public:
  // False when there are no pictures of it.
  bool InitCity(const CityData& city, CITY_STATUS status);
  CITY_STATUS CityStatus() const { return status; }

  // What happens before the player's eyes.
  void AreaCompleted();
  void ShowRoadAndBridge();
  void AreaUnlock();
  void ActiveChestBox();
  // The player is to tap it.
  void AddButtonListener();

  Ref<SceneObject> PinParent;
  Ref<Image> imgCity;
  Ref<Button> buttonArea, letter;  // over the city and its chest
  TEMPLATE_FIELDS(PinParent, imgLocked, ImgUCCity, imgCity, imgChest, imgRoad, VFXChest,
                  VFX_Conffeti_Animation, FTUE_White_cricle, aside, buttonArea, letter)

 private:
  Ref<Image> imgLocked, ImgUCCity, imgChest, imgRoad;
  Ref<SceneObject> VFXChest, VFX_Conffeti_Animation, FTUE_White_cricle, aside;
  CITY_STATUS status = CITY_STATUS::LOCK;
};

// What stands on the page, which comes from the asset store.
class CountryScript : public Component {
 public:
  std::vector<Ref<CityScript>> listCities;  // in the order of the map
  Ref<SceneObject> trPointer, comingSoon;
  TEMPLATE_FIELDS(listCities, trPointer, comingSoon)
};
