#pragma once

#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Image.h"

enum class EGratifyMsg { START_GAME, DOUBLE_KILL, TRIPLE_KILL, OPPO_WON, YOU_WON };

// The banners that pop up over the board at its great moments.
class GratifyMessages : public Singleton<GratifyMessages> {
 public:
  // After the delay it springs in, stays a moment, shrinks away, and then `complete` is called.
  void Show(EGratifyMsg message, std::function<void()> complete = {}, double startDelay = 0.2);
  bool IsShowing() const { return showing > 0; }
  std::vector<Ref<SceneObject>> msg;  // by EGratifyMsg
  Ref<Image> medal;                   // of who hasn't won
  double waitDelay = 1;
  TEMPLATE_FIELDS(msg, medal)
  OPTIONAL_FIELDS(waitDelay)

 private:
  void OnInstance() override;
  Routine Pop(EGratifyMsg message, std::function<void()> complete, double startDelay);
  int showing = 0;
};
