#pragma once

#include <vector>

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

class IslandBuilding;

// What stands beside a building: its level in stars, and a hammer that raises it without the build screen.
// The first tap on any of them shows what each costs.
class QuickBuildScript : public Component {
 public:
  void Init(IslandBuilding& building);
  void Check_BtnState();
  TEMPLATE_FIELDS(levelImages, hammer, info, bricksText, completed)

 private:
  void BtnAct_QuickBuild();

  Ref<IslandBuilding> building;
  std::vector<Ref<Image>> levelImages;
  Ref<Button> hammer, info;
  Ref<::Text> bricksText;
  Ref<SceneObject> completed;
};
