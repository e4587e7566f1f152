#pragma once

#include "app/TabGroup.h"
#include "engine/ui/Button.h"

class OffersPackData;
struct Packs;
namespace GACHA {
enum class CurrencyType;
}

// The store, in the menu and in the city: packs for money, and chests for gems. Whoever leads here raises
// IapTab::DefaultIndex with the page.
class StoreScreen : public Component {
 public:
  void SetTabGroupDefaultIndex(int tab);
  TEMPLATE_FIELDS(pack, chest, title, tab, energies, coinsPackParent, gemsPackParent, energyPackParent, offer,
                  noAds, offersComingsoon, ChestPakParent, offerNotif, offerNotifCount)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnTab(int page);
  void UpdateUI();
  void Fill(SceneObject& shelf, const std::vector<Packs>& packs, GACHA::CurrencyType currency);
  void updateOffersUI();
  void Update_ChestsUI();

  std::string pack, chest;  // the templates of a pack and a chest
  Ref<TabGroup> tab;
  Ref<::Text> title, offerNotifCount;
  Ref<OffersPackData> offer;
  Ref<SceneObject> energies, coinsPackParent, gemsPackParent, energyPackParent, noAds, offersComingsoon,
      ChestPakParent, offerNotif;
};
