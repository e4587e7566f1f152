#include "engine/core/Component.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"

// The splash's progress bar: it runs for two seconds and then hides the panel around it.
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
    Object().Parent()->Hide();
  }
};
COMPONENT(SplashLoadingScreen);
