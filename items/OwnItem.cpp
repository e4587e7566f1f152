/*
 * Compares the worn item in the profile with the one shown, each frame, and changes the art when
 * they differ. The object's own art, read once, tells by its folder which kind to follow. The
 * object needs a TileLayer or an Image.
 */
#include "items/OwnItem.h"

#include <algorithm>

#include "app/ItemArt.h"
#include "engine/template/Templates.h"
#include "engine/ui/Image.h"
#include "engine/ui/World.h"
#include "items/ItemEffect.h"
#include "net/PlayerProfile.h"

COMPONENT(OwnItem);

static void Replace(TileLayer& tiles, const std::string& art, const std::string& by) {
  constexpr int kSide = 15;
  // Carries the art's name, since the next change looks for its tiles by that.
  auto tile = std::make_shared<Tile>(Tile{by, {by}});
  for (int x = 0; x < kSide; ++x)
    for (int y = 0; y < kSide; ++y)
      if (auto old = tiles.TileAt({x, y}); old && old->name == art) tiles.SetTile({x, y}, tile);
}

void OwnItem::OnFrame() {
  // Read before the first change, as later art would no longer be the template's.
  if (plain.empty()) plain = Get<Image>() ? Get<Image>()->Art() : "board/cell";
  auto& equipped = ThePlayer().equippedItem;
  int worn = equipped.tokensId;
  if (plain.starts_with("people/")) worn = equipped.frameId;
  if (plain.starts_with("dice/")) worn = equipped.diceId;
  if (plain.starts_with("board/")) worn = equipped.themeId;
  // Below 0 counts as item 0, with which `shown` starts, so the template's art stays.
  worn = std::max(0, worn);
  if (int before = std::exchange(shown, worn); before != worn) Show(worn, before);
}

void OwnItem::Show(int worn, int before) {
  if (auto tiles = Get<TileLayer>()) return Replace(*tiles, ThemeArt(plain, before), ThemeArt(plain, worn));
  Image& image = *Get<Image>();
  if (plain.starts_with("people/")) return ShowFrame(image, worn);
  // The last character is a digit: '5' - '0' gives 5.
  if (plain.starts_with("dice/")) return image.SetArt(DiceArt(worn, plain.back() - '0'));
  if (plain.starts_with("board/")) return image.SetArt(ThemeArt(plain, worn));
  for (EColor color : {EColor::RED, EColor::GREEN, EColor::YELLOW, EColor::BLUE})
    if (plain.ends_with(ArtNameOf(color))) image.SetArt(TokenArt(color, worn));
}
