#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"

// The player who was looked for isn't there.
class NoPlayerFoundPopUp : public Component {
 public:
  Ref<Button> btnOk;
  TEMPLATE_FIELDS(btnOk)

 private:
  void OnCreate() override { btnOk->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose); }
};
COMPONENT(NoPlayerFoundPopUp);
