#include <fmt/format.h>

#include <algorithm>

#include "account/AccountNotices.h"
#include "account/AppNotices.h"
#include "app/AbbrevationUtility.h"
#include "app/GameConfig.h"
#include "app/OfPlayer.h"
#include "app/ScreenFlow.h"
#include "city/City.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "menu/CurrencyWays.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"
#include "store/StoreOffer.h"

// The store's offer to this player, once in a run of the game.
class StoreOfferPopup : public Component {
 public:
  TEMPLATE_FIELDS(m_offerImage, goods, coins, gems, sale, btnStore)

 private:
  void OnCreate() override;
  void ShowPack(const OfferPack& pack);
  Routine WaitForPicture();
  void OnStore();

  Ref<Image> m_offerImage;
  Ref<SceneObject> goods;
  Ref<::Text> coins, gems, sale;
  Ref<Button> btnStore;
};
COMPONENT(StoreOfferPopup);

namespace {

const OfferPack* CurrentOfferPack() {
  auto& packs = TheConfig().iapoffers.offerPacks;
  int number = ThePlayer().offerPack;
  return packs && number >= 0 && size_t(number) < packs->size() ? &(*packs)[size_t(number)] : nullptr;
}

// The picture of that pack, else the general one.
void ChoosePicture(const PopupData& entry) {
  auto& offer = Of<StoreOffer>();
  if (!entry.storePopupInfo) return;
  if (!entry.storePopupInfo->imageURL.empty()) offer.m_stroePopupURL = entry.storePopupInfo->imageURL;
  auto pack = CurrentOfferPack();
  if (pack && entry.storePopupInfo->offerImgData) {
    auto& pictures = entry.storePopupInfo->offerImgData->offerImageData;
    auto own = std::ranges::find(pictures, pack->pid, &COfferPopupData::pid);
    if (own != pictures.end() && !own->imageURL.empty()) {
      offer.m_stroePopupURL = own->imageURL;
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
                                bool isDue = ThePlayer().offerPack > 0 &&
                                             Of<StoreOffer>().showStoreOfferPopup && CurrentOfferPack() &&
                                             !AppNotices::Is_UnderMaintainance();
                                if (isDue) ChoosePicture(entry);
                                return isDue;
                              },
                          .room = PopupKind::Room::Alone}};

}  // namespace

void StoreOfferPopup::OnCreate() {
  btnStore->onClick += Handler(this, &StoreOfferPopup::OnStore);
  auto& offer = Of<StoreOffer>();
  offer.showStoreOfferPopup = false;
  offer.UserSeenStoreOfferPopupOnce = true;
  m_offerImage->Object().Hide();
  if (!offer.m_stroePopupURL.empty()) Run(WaitForPicture());
  if (auto pack = CurrentOfferPack()) ShowPack(*pack);
}

// What is in it grows with the player's bank.
void StoreOfferPopup::ShowPack(const OfferPack& pack) {
  int level = City::GetBankLevel();
  auto fits = [&](auto& size) {
    return level >= size.level.min && (level <= size.level.max || size.level.max == 0);
  };
  auto size = std::ranges::find_if(pack.qty, fits);
  if (size == pack.qty.end()) return;
  coins->Set(AbbrevationUtility::AbbreviateNumber(size->value.coins));
  gems->Set(AbbrevationUtility::AbbreviateNumber(size->value.gems));
  sale->Object().Parent()->SetShown(pack.sale.enable);
  sale->Set(fmt::format("-{}%", pack.sale.off));
}

Routine StoreOfferPopup::WaitForPicture() {
  co_await Until([] { return bool(Of<StoreOffer>().m_storePopupSprite); });
  m_offerImage->SetPicture(Of<StoreOffer>().m_storePopupSprite);
  m_offerImage->Object().Show();
  goods->Hide();
}

void StoreOfferPopup::OnStore() {
  if (CurrencyWays::Buy(InsufficientCurrencyType::Coins)) Get<PopupLinker>()->PopupClose();
}
