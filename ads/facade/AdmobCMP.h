#pragma once

#include "engine/core/Component.h"

// Sees to it that players are asked once what ads may know of them: after they have chosen their language,
// and before the first ad is asked for.
class AdmobCMP : public Component {
 public:
  // From the settings, to change the answer.
  void ShowPrivacyOptionsForm();

 private:
  void OnStart() override;
  Routine AskOnce();
};
