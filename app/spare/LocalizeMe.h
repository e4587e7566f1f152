#pragma once

#include <string>
#include <vector>

#include "base/Text.h"
#include "engine/template/Fields.h"

// Gives the text beside it the text of an id, filled with values. A text with its own `term` needs none.
class LocalizeMe : public Component {
 public:
  void SetTerm(const std::string& id, std::vector<TextValue> values = {});

  std::string key;
  std::vector<std::string> dynamicTexts;
  OPTIONAL_FIELDS(key, dynamicTexts)

 private:
  void OnCreate() override;
};
