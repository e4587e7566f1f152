/*
 * Applies the stored language index to both LanguageProperties and LocalizationManager when the
 * component is created. If the manager then reports None, English is set there instead.
 */
#include "app/UiManager.h"

#include "app/LocalizationManager.h"
#include "app/PreferenceKeys.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"

COMPONENT(UiManager);

void UiManager::OnCreate() {
  int index = Of<Device>().Protected().GetInt(kSelectedLanguageIndex);
  Log::Info("SelectedLanguageIndex {}", index);
  LanguageProperties::SetLangugeCode(index);
  auto languages = LocalizationManager::Instance();
  languages->SetLanguage(LanguageType(index));
  if (languages->CurrentLanguage() == LanguageType::None) languages->SetLanguage(LanguageType::EN);
}
