#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"

// Who has built everything is thanked instead of offered more.
class AllBusinessCompleted : public Component {
 public:
  TEMPLATE_FIELDS(OkBtn)

 private:
  void OnCreate() override {
    OkBtn->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
  }
  Ref<Button> OkBtn;
};
COMPONENT(AllBusinessCompleted);
