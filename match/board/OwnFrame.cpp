/*
 * Compares the equipped frame with the one last drawn and redraws only on a change; shown starts
 * at -1 and worn is at least 0, so the first pass draws.
 */
#include "match/board/OwnFrame.h"

#include <algorithm>

#include "app/AppManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "match/board/ItemEffect.h"
#include "net/PlayerProfile.h"

COMPONENT(OwnFrame);

void OwnFrame::OnFrame() {
  if (!AppManager::Instance()) return;
  int worn = std::max(0, AppManager::Instance()->playerProfile->equippedItem.frameId);
  if (std::exchange(shown, worn) != worn) ShowFrame(*Get<Image>(), worn);
}
