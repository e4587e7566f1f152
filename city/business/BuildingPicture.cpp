/*
 * Stands a building on its place and puts the matching ground under it where there is one.
 */
#include "city/business/BuildingPicture.h"

#include "engine/draw/Art.h"
#include "engine/template/Templates.h"

COMPONENT(BuildingPicture);

void BuildingPicture::Show(const std::string& picture) {
  body->Stand(picture, {});
  // "Upgrade_library/1-3.png" gives "Upgrade_library/1-3-ground.png".
  std::string below = picture.substr(0, picture.rfind('.')) + "-ground.png";
  ground->Object().SetShown(ArtStore::Has(below));
  if (ground->Object().IsShown()) ground->Stand(below, {});
}
