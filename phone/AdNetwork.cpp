/*
 * Delivers ads and puts them on the screen. Load starts Answer, which waits and then hands over a
 * NetworkAd or an error; Show builds the view, and an AdPage in it reports back through the
 * listener. The manners given to Behave steer the waiting, the answer and the page.
 */
#include "phone/AdNetwork.h"

#include <algorithm>

#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "phone/AdConsent.h"
#include "phone/AdPages.h"

namespace {

constexpr double kAnswersAfter = 0.6, kAnswersLate = 4;

bool Has(const std::vector<AdManner>& manners, AdManner manner) {
  return std::ranges::find(manners, manner) != manners.end();
}

const char* TemplateOf(AdFormat format) {
  return format == AdFormat::Banner ? "AdStrip" : format == AdFormat::Rectangle ? "AdRectangle" : "AdPage";
}

}  // namespace

NetworkAd::NetworkAd(AdFormat format, const AdProduct& product, std::vector<AdManner> manners)
    : format(format), product(product), manners(std::move(manners)) {}

NetworkAd::~NetworkAd() {
  bool isBanner = format == AdFormat::Banner || format == AdFormat::Rectangle;
  if (isBanner && view) view->Object().Destroy();
}

void NetworkAd::Show(Tell tell) {
  // Over everything, and whatever scene comes.
  if (!view) view = Of<Templates>().Copy<AdView>(TemplateOf(format), Of<Stage>().Kept());
  view->Object().Show();
  view->Present(product);
  // A view without an AdPage does not take the listener, which then hears nothing.
  if (auto page = view->Get<AdPage>()) page->Play(format == AdFormat::Video, manners, std::move(tell));
}

void NetworkAd::Hide() {
  if (view) view->Object().Hide();
}

bool AdNetwork::Is(AdManner manner) const {
  return Has(manners, manner);
}

void AdNetwork::Load(AdFormat format, const std::string& unit, Loaded done) {
  Answer(format, unit, std::move(done));
}

// The unit is taken by value because the routine goes on after Load has returned, when the
// caller's string may be gone.
Routine AdNetwork::Answer(AdFormat format, std::string unit, Loaded done) {
  if (Is(AdManner::silent)) co_return;
  co_await Seconds(Is(AdManner::late) ? kAnswersLate : kAnswersAfter);
  if (unit.empty())
    done(nullptr, "there is no such ad unit");
  else if (Is(AdManner::empty))
    done(nullptr, "no ad for this place");
  else
    done(std::make_shared<NetworkAd>(format, AdProduct::Next(Of<AdConsent>().AllowsPersonal()), manners), "");
}

bool AdNetworks::Behave(const std::string& words) {
  std::vector<AdManner> manners;
  // Parsing into a local list first means that an unknown word leaves both networks and the
  // consent as they were.
  if (!FieldReader::Parse(words, manners)) return false;
  first.manners = second.manners = manners;
  Of<AdConsent>().isForbidden = Has(manners, AdManner::forbidden);
  return true;
}
