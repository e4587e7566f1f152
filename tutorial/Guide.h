#pragma once

#include <vector>

#include "app/Singleton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

struct GuideStep;

// Darkens the screen but for one place, and only what lies there can be tapped.
class Spotlight : public Visual {
 public:
  void Light(Rect place);  // on the screen
  void Draw(Canvas& canvas, const DrawPlace& view) const override;
  bool Touches(Vec2 point) const override { return !lit.Contains(point); }

 private:
  Rect lit;  // from the object's pivot
};

// Leads newcomers by a hand that points at what to tap next. All its steps stand in one table in the .cpp.
// Which one is next follows from the player's tutorial level, which the server moves on with their deeds, and
// from what can be tapped just now. So no other room has to tell it anything, and after a lost answer, a
// closed game or on another phone it goes on where the player is. Whatever opens over the place it points at
// can be used as always.
class Guide : public WholeRun<Guide> {
 public:
  // What the player is to tap; none while they are free.
  Ref<SceneObject> Target() const { return target; }
  TEMPLATE_FIELDS(hold, panel, light, frame, hand, speech, speaker, words)

 private:
  void OnFrame() override;
  void TellLevel();
  const GuideStep* FindNext();
  bool BringIntoView();
  void Point(const GuideStep& next);

  const GuideStep* step = nullptr;
  // The server has yet to hear of a deed, or the view still moves: till then nothing can be tapped.
  double restsUntil = 0;
  std::vector<const GuideStep*> followed;  // hints of this run
  Ref<SceneObject> target, hold, panel, frame, hand, speech;
  Vec2 place;  // of the target, on the screen
  Rect lit;
  Ref<Spotlight> light;
  Ref<Image> speaker;
  Ref<::Text> words;
};
