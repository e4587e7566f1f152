#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Record.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class AdView;
struct AdProduct;

// The shapes in which networks deliver ads: a strip at the foot of the screen, a rectangle in its middle, a
// whole page, and a video that pays for being watched.
enum class AdFormat { Banner, Rectangle, Page, Video };

// What the player does with an ad that is shown. `Closed` always comes, also after `Earned`.
enum class AdEvent { Clicked, Earned, Closed, FailedToShow };

// How stand-ins behave when they are told to, as in `--ads late,reward`.
enum class AdManner {
  empty,      // there is no ad
  late,       // it comes after four seconds
  silent,     // nobody ever answers
  broken,     // it fails while showing
  closed,     // the player closes it before its end
  reward,     // a video pays after a second
  muddled,    // everything is told twice, and the end before the reward
  forbidden,  // whoever asks for consent allows no ads at all
};
ENUM_NAMES(AdManner, empty, late, silent, broken, closed, reward, muddled, forbidden)

// One ad that a network has delivered. Letting go of it takes a banner off the screen; a page or a video that
// is shown plays to its end by itself.
class NetworkAd {
 public:
  NetworkAd(AdFormat format, const AdProduct& product, std::vector<AdManner> manners);
  ~NetworkAd();

  using Tell = std::function<void(AdEvent)>;
  void Show(Tell tell = {});
  void Hide();  // a banner, to show it again later

 private:
  AdFormat format;
  const AdProduct& product;
  std::vector<AdManner> manners;
  Ref<AdView> view;
};

// An ad network as an app meets it on a phone. This one is a stand-in that behaves as they do, with ads of
// the game's own making: see AdProduct.
class AdNetwork {
 public:
  // Answers later: with an ad, or without one and mostly with a reason. `unit` is the place's name in the
  // game's account there.
  using Loaded = std::function<void(std::shared_ptr<NetworkAd> ad, const std::string& error)>;
  void Load(AdFormat format, const std::string& unit, Loaded done);

  std::vector<AdManner> manners;

 private:
  bool Is(AdManner manner) const;
  Routine Answer(AdFormat format, std::string unit, Loaded done);
};

struct AdNetworks {
  AdNetwork first, second;
  // Tells both, and whoever asks for consent, how to behave. False for a word that they don't know.
  bool Behave(const std::string& words);
};
