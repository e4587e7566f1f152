#pragma once

#include <string>
#include <string_view>

#include "engine/core/Component.h"

class SceneObject;

// One structure of the city on its place on the map: the bank, a business, the ship. It shows how far it is
// built and takes the taps on any part of it.
class StructureController : public Component {
 public:
  virtual void OnClickStructure() = 0;

 protected:
  // Of the parts that its template brings, only this one shows.
  void ShowOnly(std::string_view part);
  // The board with its name that stands beside it.
  SceneObject& PutSign();

 private:
  void OnCreate() override;
};

// Brings a structure out of the asset store to its place in the city; null when either is missing.
SceneObject* CopyStructure(SceneObject& city, std::string_view place, const std::string& key);

template <class Controller>
Ref<Controller> PutStructure(SceneObject& city, std::string_view place, const std::string& key) {
  SceneObject* structure = CopyStructure(city, place, key);
  return structure ? Ref<Controller>(&structure->Add<Controller>()) : Ref<Controller>();
}
