#pragma once

#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/motion/Tween.h"

class SceneObject;

// One structure of the city on its place on the map: the bank, a business, the ship. It shows how far it is
// built and takes the taps on any part of it.
class StructureController : public Component {
 public:
  virtual void OnClickStructure() = 0;

 protected:
  // One that its template brings. The server draws the city, and may be of another version, with other parts:
  // then this one is empty.
  SceneObject& Part(const std::string& name) const;
  // Of all parts, only this one shows.
  void ShowOnly(std::string_view part);
  // The board with its name that stands beside it.
  SceneObject& PutSign();
  // An effect on its place, in front of it.
  SceneObject& PutEffect(std::string_view name) const;

  // A tap on it is a tap on the structure.
  void LetTap(SceneObject& part);

  // The axe goes round in dust, and what stood there gives way to another part.
  Routine PlayGroundClearAnimation(std::string rubble, std::string ground);
  // The clouds that covered it part, among confetti and balloons.
  Routine PlayRevealAnimation(Ref<SceneObject> clouds);
  // A part comes up, or goes and is hidden.
  static Tween FadeTileMaps(SceneObject& part, bool active, double duration);

 private:
  void OnCreate() override;
  void OnTap();

  Tween spring;
};

// Brings a structure out of the asset store to its place in the city; null when either is missing.
SceneObject* CopyStructure(SceneObject& city, std::string_view place, const std::string& key);

template <class Controller>
Ref<Controller> PutStructure(SceneObject& city, std::string_view place, const std::string& key) {
  SceneObject* structure = CopyStructure(city, place, key);
  return structure ? Ref<Controller>(&structure->Add<Controller>()) : Ref<Controller>();
}
