#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/StoredValue.h"

struct Art;

// The picture of one of the store's offers.
struct COfferPopupDataWithSprite {
  std::string pid, imageURL;
  std::shared_ptr<const Art> bg;
};

// The store's offer in the menu: whether it is due, and its picture, which is kept on the device once it was
// fetched. `Of<StoreOffer>()`
struct StoreOffer {
  StoredValue<int> numberofgames{"numberofgames"};  // online, on this device: the offer comes after some
  bool showStoreOfferPopup = false, UserSeenStoreOfferPopupOnce = false;
  std::string m_stroePopupURL;
  std::shared_ptr<const Art> m_storePopupSprite;
  std::vector<COfferPopupDataWithSprite> storePopupSpriteData;  // one for each offer of the configuration

  void SetOnlineGames(int count);
  void setofferPopupData();
  void GetInventoryIcons();

 private:
  std::string OfferFile() const;
  void OnOfferPicture(std::shared_ptr<const Art> picture);
};
