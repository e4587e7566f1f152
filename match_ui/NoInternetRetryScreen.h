#pragma once

#include "engine/ui/Text.h"

// The player tries again after something failed for want of a connection, during a match: counts down while
// it is waited for, and says again what is missing when none came.
class NoInternetRetryScreen : public Component {
 public:
  TEMPLATE_FIELDS(counter)

 private:
  void OnEnable() override;
  Routine WaitForConnection();
  Ref<::Text> counter;
};
