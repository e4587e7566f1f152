#include "app/ScreenLinker.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"

// Says something, and closes. What it says stands in its template.
class MessagePopup : public Component {
 public:
  TEMPLATE_FIELDS(btnOk)

 private:
  void OnCreate() override { btnOk->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose); }
  Ref<Button> btnOk;
};
COMPONENT(MessagePopup);
