/*
 * Turns item ids into keys of pictures and templates. An id within a kind's table of names has
 * built-in art; beyond it, StoredArt lists the keys to look for in the asset store. The functions
 * for single pictures ask Newer for such a key first, and fall back on LookOf, which gives entry 0
 * for ids it doesn't know. EffectOf starts from ItemArt's answer, so built-in effects go by the
 * picture, not by the id.
 */
#include "app/ItemArt.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/ChestRewards.h"
#include "engine/draw/Art.h"
#include "engine/template/Templates.h"

namespace {

// In the order of their ids.
constexpr const char* kDice[] = {"classic", "ember", "frost", "candy", "sprout", "night",
                                 "royal",   "ocean", "melon", "robot", "kitty",  "dragon"};
// The position is the id, and the length is where stored art begins: with five names, set 5 is the
// first to be looked for in the store. A name added at the end takes that id over.
constexpr const char* kTokens[] = {"classic", "king", "knight", "star", "tower"};
constexpr const char* kFrames[] = {"plain", "crown", "wings", "blaze", "stars", "laurel"};
constexpr const char* kThemes[] = {"classic", "space", "candy", "jungle", "ice"};

constexpr int kFreeFaces = 24;

template <class T, size_t N>
const T& LookOf(const T (&looks)[N], int id) {
  // Dice 12, one past the twelve names, gets entry 0, as does -1.
  return looks[id >= 0 && id < int(N) ? id : 0];
}

// Empty as long as it isn't here.
std::string Newer(EquipmentItemType kind, int id, size_t picture = 0) {
  auto keys = StoredArt(kind, id);
  // Built-in ids have an empty list, hence the check of the size before the access.
  return picture < keys.size() && ArtStore::Has(keys[picture]) ? keys[picture] : "";
}

}  // namespace

std::vector<std::string> StoredArt(EquipmentItemType kind, int id) {
  std::vector<std::string> keys;
  if (kind == EquipmentItemType::DICE && id >= int(std::size(kDice))) {
    // The preview takes position 0, so that each face stands at its own value: keys[3] is
    // DiceNumber_3. DiceArt relies on this.
    keys.push_back(fmt::format("Dice_{}/Preview.png", id));
    for (int value = 1; value <= 6; ++value)
      keys.push_back(fmt::format("Dice_{}/Numbers/DiceNumber_{}.png", id, value));
  }
  // One picture for each colour, in the order of their numbers, by which TokenArt picks; the first
  // one also serves as the card.
  if (kind == EquipmentItemType::TOKEN && id >= int(std::size(kTokens)))
    for (int color = 0; color < 4; ++color) keys.push_back(fmt::format("Token_{0}/Token_{1}.png", id, color));
  if (kind == EquipmentItemType::FRAME && id >= int(std::size(kFrames)))
    keys.push_back(fmt::format("Frame_{0}/Frame_{0}.png", id));
  if (kind == EquipmentItemType::THEME && id >= int(std::size(kThemes)))
    keys.push_back(fmt::format("Themes/Theme_{}.png", id));
  // Avatars have no table of names: the store's key is listed when there is no people/ picture of
  // that number.
  if (kind == EquipmentItemType::AVATAR && !ArtStore::Has(fmt::format("people/{:02}", id)))
    keys.push_back(fmt::format("Avatars/Avatar_{}.png", id));
  return keys;
}

std::string StoredEffect(EquipmentItemType kind, int id) {
  bool isFrame = kind == EquipmentItemType::FRAME;
  return fmt::format("{0}_{1}/Prefab/{0}_{1}.prefab", isFrame ? "Frame" : "Dice", id);
}

std::string ItemArt(EquipmentItemType kind, int id) {
  if (std::string newer = Newer(kind, id); !newer.empty()) return newer;
  switch (kind) {
    case EquipmentItemType::DICE:
      return std::string("items/dice-") + LookOf(kDice, id);
    case EquipmentItemType::FRAME:
      return std::string("items/frame-") + LookOf(kFrames, id);
    case EquipmentItemType::TOKEN:
      return std::string("items/tokens-") + LookOf(kTokens, id);
    case EquipmentItemType::THEME:
      return std::string("items/board-") + LookOf(kThemes, id);
    case EquipmentItemType::AVATAR:
      if (std::string bought = fmt::format("items/avatar-{}", id); ArtStore::Has(bought)) return bought;
      // Id 7 gives people/07; 0, negative ids and those from 24 up give people/00.
      return fmt::format("people/{:02}", id > 0 && id < kFreeFaces ? id : 0);
    case EquipmentItemType::EMOJI:
      return fmt::format("emojis/{}", std::max(id, 0));
  }
  return "icons/gift";
}

std::string TokenArt(EColor color, int tokensId) {
  if (std::string newer = Newer(EquipmentItemType::TOKEN, tokensId, size_t(color)); !newer.empty())
    return newer;
  std::string set = LookOf(kTokens, tokensId), seat = ArtNameOf(color);
  // The first set's files bear the bare colour: red is tokens/red there, and tokens/king-red in
  // set 1.
  return "tokens/" + (set == kTokens[0] ? seat : set + "-" + seat);
}

std::string DiceArt(int diceId, int value) {
  // Clamped before it serves as a position in StoredArt's list, where 0 would pick the preview
  // instead of a face.
  value = std::clamp(value, 1, 6);
  if (std::string newer = Newer(EquipmentItemType::DICE, diceId, size_t(value)); !newer.empty()) return newer;
  std::string look = LookOf(kDice, diceId);
  // A 3 is dice/face-3 for dice 0 and dice/ember-3 for dice 1.
  return fmt::format("dice/{}-{}", look == kDice[0] ? "face" : look, value);
}

std::string FrameArt(int frameId, const std::string& plain) {
  if (std::string newer = Newer(EquipmentItemType::FRAME, frameId); !newer.empty()) return newer;
  std::string frame = LookOf(kFrames, frameId);
  // `plain` takes the place of the first name: with "blue", frame 0 is people/frame-blue, while
  // frame 1 is people/frame-crown.
  return "people/frame-" + (frame == kFrames[0] ? plain : frame);
}

std::string EffectOf(EquipmentItemType kind, int id) {
  constexpr struct {
    const char *item, *effect;
  } moving[] = {{"items/dice-ember", "EffectSparks"},
                {"items/dice-royal", "EffectGlitter"},
                {"items/dice-dragon", "EffectBreath"},
                {"items/frame-wings", "EffectFeathers"},
                {"items/frame-blaze", "EffectSparks"}};
  std::string item = ItemArt(kind, id);
  for (auto& [name, effect] : moving)
    if (item == name) return effect;
  // A list that isn't empty marks art of the asset store. Its effect is named only once the
  // template is there, so the caller never gets the name of one that is missing.
  bool isNewer = !StoredArt(kind, id).empty();
  return isNewer && Of<Templates>().Has(StoredEffect(kind, id)) ? StoredEffect(kind, id) : "";
}

std::string ThemeArt(const std::string& part, int themeId) {
  // A stored theme is a single picture, which stands in for back/night; any other back/ part then
  // comes out empty. The board's own parts go on to LookOf, which gives them the classic look.
  std::string newer = part.starts_with("back/") ? Newer(EquipmentItemType::THEME, themeId) : "";
  if (!newer.empty()) return part == "back/night" ? newer : "";
  std::string theme = LookOf(kThemes, themeId);
  // Theme 1 makes board/cell into board/cell-space; theme 0 keeps the name as it is.
  return theme == kThemes[0] ? part : part + "-" + theme;
}

std::string ThemeCorner(int themeId) {
  std::string corner = ThemeArt("board/corner", themeId);
  // An unchanged name means the classic look, which ids without a name of their own get too.
  return corner == "board/corner" ? "" : corner;
}
