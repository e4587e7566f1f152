/*
 * Swaps the commas of Grouped for the language's `number.thousands` text; a missing term leaves no
 * separator.
 */
#include "app/NumberText.h"

#include "app/LocalizationManager.h"
#include "base/Text.h"

std::string NumberText(int64_t number) {
  return Replace(Grouped(number), ",", LocalizationManager::Instance()->GetTerm("number.thousands"));
}
