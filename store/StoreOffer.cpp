/*
 * Decides from the number of online games whether the store's offer is due, and fetches its
 * picture. The address must be set before GetInventoryIcons; the picture arrives later in
 * OnOfferPicture, which shares it with the entries of that address.
 */
#include "store/StoreOffer.h"

#include "app/GameConfig.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "net/WebPictures.h"

void StoreOffer::SetOnlineGames(int count) {
  numberofgames = count;
  setofferPopupData();
}

void StoreOffer::setofferPopupData() {
  auto offer = TheConfig().newPopupOrder.GetPopupByEnum(POPUPORDER::StoreOfferPopup);
  bool isDue = offer && offer->storePopupInfo && numberofgames >= offer->storePopupInfo->games;
  // The popup lowers this flag when it opens, and the seen flag then keeps later counts from
  // raising it again.
  if (isDue && !UserSeenStoreOfferPopupOnce) showStoreOfferPopup = true;
}

// The file keeps the name that it has in the address; one that would lie anywhere else isn't kept.
std::string StoreOffer::OfferFile() const {
  // Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole address becomes the
  // name.
  std::string name = m_stroePopupURL.substr(m_stroePopupURL.rfind('/') + 1);
  return Files::Inside(Of<Device>().DataFolder() + "/offericon", name).value_or("");
}

void StoreOffer::GetInventoryIcons() {
  if (m_stroePopupURL.empty()) return;
  auto web = WebPictures::Instance();
  web->Get(m_stroePopupURL, {web.get(), [this](auto picture) { OnOfferPicture(picture); }}, OfferFile());
}

void StoreOffer::OnOfferPicture(std::shared_ptr<const Art> picture) {
  if (!picture) return Log::Info("Inventory Icon Download Error: {}", m_stroePopupURL);
  if (picture->name != m_stroePopupURL) return;  // another offer is due by now
  m_storePopupSprite = picture;
  for (auto& offer : storePopupSpriteData)
    if (offer.imageURL == m_stroePopupURL) offer.bg = picture;
}
