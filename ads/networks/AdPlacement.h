#pragma once

#include <memory>
#include <string>

#include "ads/AdTypes.h"
#include "phone/AdNetwork.h"

// One place for ads in the account at a network. It holds at most one ad, loaded in good time.
class AdPlacement : public std::enable_shared_from_this<AdPlacement> {
 public:
  AdPlacement(AdNetwork& network, AdType type, AdHandlerPlacements placement, std::string adUnitId)
      : type(type), placement(placement), network(network), adUnitId(std::move(adUnitId)) {}

  const AdType type;
  const AdHandlerPlacements placement;

  // Asks for an ad, unless one is here or on its way.
  bool Request();
  bool IsAdAvailable() const;
  // A full-screen ad is gone with its showing, a banner can be hidden and shown again.
  void Show(NetworkAd::Tell tell = {});
  void Hide();
  void Destroy();
  bool IsVisible() const { return isShowing; }
  AdStatus Status() const { return adStatus; }

 private:
  void OnLoaded(std::shared_ptr<NetworkAd> loaded, const std::string& error);

  AdNetwork& network;
  std::string adUnitId;
  std::shared_ptr<NetworkAd> ad;
  AdStatus adStatus = AdStatus::NONE;
  bool isShowing = false;
  int requests = 0;  // only the last one's answer counts
  double requestedAt = 0, loadedAt = 0;
};
