#pragma once

#include <vector>

#include "app/Speech.h"
#include "app/Spotlight.h"
#include "engine/core/Singleton.h"

struct GuideStep;

// Leads newcomers by a hand that points at what to tap next. All its steps stand in one table in the .cpp.
// Which one is next follows from the player's tutorial level, which the server moves on with their deeds, and
// from what can be tapped just now. So no other room has to tell it anything, and after a lost answer, a
// closed game or on another phone it goes on where the player is. Whatever opens over the place it points at
// can be used as always.
class Guide : public WholeRun<Guide> {
 public:
  // What the hand points at.
  Ref<SceneObject> Target() const { return target; }
  TEMPLATE_FIELDS(light, hand, speech)

 private:
  void OnFrame() override;
  void TellLevel();
  void OnFollowed();
  const GuideStep* FindNext();
  bool BringIntoView();
  void Point(const GuideStep& next);
  void Explain(const GuideStep& next);

  const GuideStep* step = nullptr;
  const GuideStep* found = nullptr;  // perhaps not pointed at yet
  double foundAt = 0;
  Routine view;  // on its way to the place that was found
  double lookedAt = 0;
  // The server has yet to hear of a deed, or the view still moves: till then the player is free.
  double restsUntil = 0, coveredAt = 0;
  const GuideStep* deed = nullptr;  // the last one, which the server may still be answering
  double answersUntil = 0;
  std::vector<const GuideStep*> reported;  // as seen
  Ref<SceneObject> target, hand;
  Vec2 place;  // of the target, on the screen
  Rect reach, lit;
  Ref<Spotlight> light;
  Ref<Speech> speech;
};
