/*
 * Rewrites stored preferences, each the Base64 text of a JSON value, as plain numbers, switches
 * and texts. Three lists of keys say which type a value gets, and Replace goes through them one
 * after another. A mark in the same store keeps later starts from doing the work again.
 */
#include "start/ReplaceOldPrefKeysController.h"

#include "app/PreferenceKeys.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"

COMPONENT(ReplaceOldPrefKeysController);

namespace {

constexpr const char* HasReplacedAllOldKeysPref = "HasReplacedAllOldKeysPref";

using Keys = std::vector<std::string>;

Keys With(Keys keys, std::initializer_list<EKey> numbered) {
  for (EKey key : numbered) keys.push_back(NameOf(key));
  return keys;
}

using enum EKey;
const Keys kIntegers =
    With({"CompWin", "_rateUs", "_GuestImage", "CURRENT_FTUE_LEVEL", "onlinePlayers", "CurrentAsset_Key",
          "CoinsToDeduct", "CurrentIslandIndex"},
         {SEEN_REQUEST_COUNT, USER_COLOR, ONLINE_DEFAULT_MODE, ONLINE_DEFAULT_NO_PLAYER, ONLINE_DEFAULT_LOBBY,
          PWF_DEFAULT_MODE, PWF_DEFAULT_LOBBY, PNP_DEFAULT_COLOR, PNP_DEFAULT_MODE, PNP_DEFAULT_NO_PLAYER,
          COMPUTER_DEFAULT_COLOR, COMPUTER_DEFAULT_MODE, COMPUTER_DEFAULT_NO_PLAYER});
const Keys kBooleans = With({"_popupAfterUpdate", "LoginChanged_", "botlevel_", "isRateUsShown"},
                            {ISCANASK_NOTIFICATION_PERMISSION, FIRST_LAUNCH_DONE, SFX, MUSIC, VIBRATION,
                             IS_CHAT_DISABLE, NOTIFICATION, ADS_SEEN});
const Keys kTexts =
    With({"OldId", "_pp_name_", "_pp_userid_", "_pp_authToken_", "_profileURL", "_fbId", "_fbToken",
          "_googlesignToken", "_googleId", "_loginType", "_GuestName", "_ProfileImageData", "__pblock__",
          "CurrentScreen", "FB_LOGIN_PRE_SCREEN"},
         {PLAYER_ORIGIN_COUNTRY, CUSTOM_CHAT_MESSAGE, TABLE_ID, SAVED_GAME, CHAT, OFFLINE_PLAYER_1,
          OFFLINE_PLAYER_2, OFFLINE_PLAYER_3, OFFLINE_PLAYER_4, COMP_PLAYER_1});

// An old value: the Base64 text of a whole number or a text. None for anything else.
std::optional<Json> Decrypt(const std::string& value) {
  // "NQ==" decodes to 5, a whole number, and is taken; "MS41" decodes to 1.5, which is neither
  // whole nor a text, and gives none.
  auto old = Json::Parse(FromBase64(value));
  return old && (old->IsWhole() || old->IsText()) ? old : std::nullopt;
}

template <class Convert>
void Replace(const Keys& keys, bool numbersOnly, Convert convert) {
  auto& store = Of<Device>().Protected();
  for (auto& key : keys) {
    // A decoded text under a number or switch key stays stored as it was, so the converters of
    // those two lists call Int only on whole numbers. The list of texts takes both kinds.
    auto old = Decrypt(store.GetText(key));
    // What can't be read has been converted already, or never will be: the others needn't suffer for it.
    if (old && (old->IsWhole() || !numbersOnly)) store.Set(key, convert(*old));
  }
}

}  // namespace

void ReplaceOldPrefKeysController::ReplaceValueOfAllOldPrefKeys() {
  Log::Info("ROPKC : Called ReplaceValueOfAllOldPrefKeys");
  auto& store = Of<Device>().Protected();
  if (store.GetBool(HasReplacedAllOldKeysPref)) return;
  Log::Info("ROPKC : Replacing Values of All Old Pref Keys");
  Replace(kIntegers, true, [](const Json& old) { return old.Int(); });
  // Only 1 becomes true; 0, 2 or another number becomes false.
  Replace(kBooleans, true, [](const Json& old) { return old.Int() == 1; });
  Replace(kTexts, false, [](const Json& old) { return old.Text(); });
  // Set after all three lists: a start that breaks off earlier leaves the mark unset, and the next
  // one goes through the keys again.
  store.Set(HasReplacedAllOldKeysPref, true);
  Log::Info("ROPKC : Replaced Values of All Old Pref Keys");
}
