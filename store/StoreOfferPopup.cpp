/*
 * Enters the store's offer in the menu's order of popups, and fills the popup once it opens. The
 * check whether it is due also chooses the picture's address and starts the fetch, so the popup
 * may open before the picture has come. Until then the goods are in view, and a coroutine swaps
 * them for the picture. Both halves meet in the StoreOffer state.
 */
#include <algorithm>

#include "app/AppNotices.h"
#include "app/FtueFSM.h"
#include "app/ScreenFlow.h"
#include "app/TellIfOffline.h"
#include "app/config/StoreConfig.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "menu/PopupOrderManager.h"
#include "store/PackCards.h"
#include "store/StoreOffer.h"
#include "store/WayToStore.h"

// The store's offer to this player, once in a run of the game.
class StoreOfferPopup : public Component {
 public:
  TEMPLATE_FIELDS(m_offerImage, goods, offerPack, btnStore)

 private:
  void OnCreate() override;
  Routine WaitForPicture();
  void OnStore();

  Ref<Image> m_offerImage;
  Ref<SceneObject> goods;
  Ref<OffersPackData> offerPack;
  Ref<Button> btnStore;
};
COMPONENT(StoreOfferPopup);

namespace {

// The picture of that pack, else the general one.
void ChoosePicture(const PopupData& entry) {
  auto& offer = Of<StoreOffer>();
  if (!entry.storePopupInfo) return;
  // The general address goes in first and the pack's own overwrites it, so a pack without one
  // keeps the general picture.
  if (!entry.storePopupInfo->imageURL.empty()) offer.m_stroePopupURL = entry.storePopupInfo->imageURL;
  auto pack = OffersPackData::Current();
  if (pack && entry.storePopupInfo->offerImgData) {
    auto& pictures = entry.storePopupInfo->offerImgData->offerImageData;
    auto own = std::ranges::find(pictures, pack->pid, &COfferPopupData::pid);
    if (own != pictures.end() && !own->imageURL.empty()) {
      offer.m_stroePopupURL = own->imageURL;
      // OnOfferPicture finds these entries by their address, so they must have it before the fetch
      // starts.
      for (auto& shown : offer.storePopupSpriteData)
        if (shown.pid == pack->pid) shown.imageURL = own->imageURL;
    }
  }
  offer.GetInventoryIcons();
}

const InPopupOrder offer{{.kind = POPUPORDER::StoreOfferPopup,
                          .popup = EPopup::STOREOFFERPOPUP,
                          .isDue =
                              [](const PopupData& entry) {
                                bool isDue = Of<StoreOffer>().showStoreOfferPopup &&
                                             !IsLed(FtueFSM::CurrentState()) && OffersPackData::Current() &&
                                             !AppNotices::Is_UnderMaintainance();
                                // The address is chosen only when all the conditions hold; while
                                // one of them fails, nothing is fetched.
                                if (isDue) ChoosePicture(entry);
                                return isDue;
                              },
                          .room = PopupKind::Room::Alone}};

}  // namespace

void StoreOfferPopup::OnCreate() {
  btnStore->onClick += Handler(this, &StoreOfferPopup::OnStore);
  auto& offer = Of<StoreOffer>();
  // Both flags are needed: with only the first, the next count of games could make the offer due
  // again.
  offer.showStoreOfferPopup = false;
  offer.UserSeenStoreOfferPopupOnce = true;
  m_offerImage->Object().Hide();
  // Without an address no picture is asked for, so there would be nothing to wait for.
  if (!offer.m_stroePopupURL.empty()) Run(WaitForPicture());
  if (auto pack = OffersPackData::Current()) offerPack->SetValues(*pack);
}

Routine StoreOfferPopup::WaitForPicture() {
  // A picture that is there already ends the wait. A failed fetch sets none, so the goods then
  // stay in view.
  co_await Until([] { return bool(Of<StoreOffer>().m_storePopupSprite); });
  m_offerImage->SetPicture(Of<StoreOffer>().m_storePopupSprite);
  m_offerImage->Object().Show();
  goods->Hide();
}

void StoreOfferPopup::OnStore() {
  if (TellIfOffline()) return;
  OpenStore(StoreScreenTabs::Offers);
  Get<PopupLinker>()->PopupClose();
}
