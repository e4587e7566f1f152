#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Singleton.h"
#include "engine/ui/World.h"

class IslandBuilding;
class QuickBuildScript;
struct UpgradeScriptableObject;

// The island of the business that the player has opened, with its five buildings.
class IslandController : public Singleton<IslandController> {
 public:
  std::vector<Ref<IslandBuilding>> islands;  // by their sequence
  std::vector<Ref<QuickBuildScript>> Btns_QuickBuild;

  std::string PictureOf(int building, int level) const;
  Vec2 PlaceOnScreen(Vec2 world) const { return view->WorldToScreen(world); }

  std::string building, quickBuild;  // the templates of a building and of what stands beside it
  Ref<Camera> view;
  TEMPLATE_FIELDS(view, building, quickBuild)

 private:
  void OnInstance() override;
  void OnLateFrame() override;

  std::shared_ptr<UpgradeScriptableObject> upgradeSO;
};
