/*
 * Swaps the art of an image for what the player has equipped, reading the kind of item, and its
 * die face or token colour, from the name of the art that the image had at first.
 */
#include "match/board/OwnItem.h"

#include <algorithm>

#include "app/AppManager.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "match/board/ItemEffect.h"
#include "match/board/SeatArt.h"
#include "match/board/SkinArt.h"
#include "net/PlayerProfile.h"

COMPONENT(OwnItem);

void OwnItem::OnFrame() {
  if (!AppManager::Instance()) return;
  Image& image = *Get<Image>();
  // Kept from the first pass, because SetArt replaces the name that later passes have to read.
  if (plain.empty()) plain = image.Art();
  auto& equipped = AppManager::Instance()->playerProfile->equippedItem;
  bool isFrame = plain.starts_with("people/"), isDie = plain.starts_with("dice/");
  int worn = std::max(0, isFrame ? equipped.frameId : isDie ? equipped.diceId : equipped.tokensId);
  if (std::exchange(shown, worn) == worn) return;
  if (isFrame) return ShowFrame(image, worn);
  // The last character is the face: '3' - '0' gives 3.
  if (isDie) return image.SetArt(DiceArt(worn, plain.back() - '0'));
  for (EColor color : {EColor::RED, EColor::GREEN, EColor::YELLOW, EColor::BLUE})
    if (plain.ends_with(ArtNameOf(color))) image.SetArt(TokenArt(color, worn));
}
