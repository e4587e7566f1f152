#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"

// Says of something in the menu that it is still being built.
class ComingSoonPopUp : public Component {
 public:
  TEMPLATE_FIELDS(btnOk)

 private:
  void OnCreate() override { btnOk->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose); }
  Ref<Button> btnOk;
};
COMPONENT(ComingSoonPopUp);
