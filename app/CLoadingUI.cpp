/*
 * Picks one random tip whenever it is enabled and hides the others.
 */
#include "app/CLoadingUI.h"

#include "base/Random.h"
#include "engine/template/Templates.h"

COMPONENT(CLoadingUI);

void CLoadingUI::OnEnable() {
  size_t shown = size_t(Of<Random>().Below(int(ToolTipList.size())));
  for (size_t i = 0; i < ToolTipList.size(); ++i) ToolTipList[i]->SetShown(i == shown);
}
