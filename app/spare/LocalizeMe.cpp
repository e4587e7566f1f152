/*
 * Hands an id and its values to the Text on the same object, if there is one.
 */
#include "app/spare/LocalizeMe.h"

#include "engine/template/Templates.h"
#include "engine/ui/Text.h"

COMPONENT(LocalizeMe);

void LocalizeMe::OnCreate() {
  auto text = Get<Text>();
  // A text that already has this term is left as it is.
  bool isSet = text && text->Term() == key;
  if (!key.empty() && !isSet) SetTerm(key, {dynamicTexts.begin(), dynamicTexts.end()});
}

void LocalizeMe::SetTerm(const std::string& id, std::vector<TextValue> values) {
  key = id;
  if (auto text = Get<Text>()) text->SetTerm(id, std::move(values));
}
