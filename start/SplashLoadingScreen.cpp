#include "engine/core/Component.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"

// The splash's progress bar, full after two seconds. What comes next takes its panel away.
class SplashLoadingScreen : public Component {
 public:
  Ref<Image> sliderLoading;
  TEMPLATE_FIELDS(sliderLoading)

 private:
  void OnStart() override { Load(); }
  Routine Load() {
    double begin = Of<Stage>().Time();
    while (Of<Stage>().Time() < begin + 2) {
      sliderLoading->SetFill(float(0.1 + 0.9 * (Of<Stage>().Time() - begin) / 2));
      co_await NextFrame();
    }
    sliderLoading->SetFill(1);
  }
};
COMPONENT(SplashLoadingScreen);
