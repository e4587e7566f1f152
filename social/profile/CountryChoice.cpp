/*
 * Fills the country list in order of name, ticks the present choice and scrolls to it. A tap
 * closes the list first and then reports the code through `onChoice`.
 */
#include "social/profile/CountryChoice.h"

#include "engine/template/Templates.h"
#include "social/Countries.h"

COMPONENT(CountryChoice);

void CountryChoice::OnCreate() {
  btnCloseCountries->onClick += Handler(this, &CountryChoice::Close);
}

void CountryChoice::Open(const std::string& chosen) {
  Object().Show();
  auto& all = Of<Countries>();
  auto order = all.ByName();
  auto place = std::ranges::find(order, all.GetCountryIndex(chosen));
  list->Show(int(order.size()), [this, &all, chosen, order](SceneObject& row, int item) {
    int country = order[size_t(item)];
    auto code = all.GetCountryCode(country, "");
    row.Find("flag")->Get<Text>()->Set(Countries::FlagOf(code));
    row.Find("name")->Get<Text>()->Set(all.NameOf(code));
    row.Find("tick")->SetShown(code == chosen);
    auto button = row.Get<Button>();
    // A row can be filled again for another country. Without clearing, one tap would also choose
    // those it stood for earlier.
    button->onClick.Clear();
    button->onClick += HandlerOf<>(this, [this, country] { Choose(country); });
  });
  bool isKnown = place != order.end();
  // The position is a share of the list: place 50 of 200 gives 0.25. An unknown country starts at
  // the top.
  list->Get<Scroll>()->SetPosition(isKnown ? float(place - order.begin()) / float(order.size()) : 0);
}

void CountryChoice::Choose(int country) {
  Close();
  onChoice(Of<Countries>().GetCountryCode(country, ""));
}
