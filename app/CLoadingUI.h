#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/template/Fields.h"

// What the player reads while a city is downloaded: another tip each time.
class CLoadingUI : public Component {
 public:
  std::vector<Ref<SceneObject>> ToolTipList;
  TEMPLATE_FIELDS(ToolTipList)

 private:
  void OnEnable() override;
};
