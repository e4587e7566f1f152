#pragma once

#include <string>

#include "engine/template/Fields.h"
#include "engine/ui/World.h"

// A building on its ground, with its foot on its object's place, as large as it was drawn: so levels can be
// compared.
class BuildingPicture : public Component {
 public:
  // "Upgrade_library/1-3.png", or the plan of one, which has no ground of its own.
  void Show(const std::string& picture);
  float Width() const { return body->Object().Size().x; }
  TEMPLATE_FIELDS(ground, body)

 private:
  Ref<Sprite> ground, body;
};
