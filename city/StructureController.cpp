#include "city/StructureController.h"

#include "city/StructureEventHandler.h"
#include "engine/template/Templates.h"

void StructureController::OnCreate() {
  Object().Add<StructureEventHandler>().onClickStructure +=
      Handler(this, &StructureController::OnClickStructure);
}

void StructureController::ShowOnly(std::string_view part) {
  for (auto& child : Object().Children()) child->SetShown(child->Name() == part);
}

SceneObject& StructureController::PutSign() {
  return *Of<Templates>().Copy("StructureSign", *Object().Parent());
}

SceneObject* CopyStructure(SceneObject& city, std::string_view place, const std::string& key) {
  SceneObject* where = city.Find(place);
  return where ? Of<Templates>().Copy(key, *where) : nullptr;
}
