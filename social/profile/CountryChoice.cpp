#include "social/profile/CountryChoice.h"

#include "engine/template/Templates.h"
#include "social/Countries.h"

COMPONENT(CountryChoice);

void CountryChoice::OnCreate() {
  btnCloseCountries->onClick += Handler(this, &CountryChoice::Close);
}

// The first of them stands for none, which nobody chooses.
void CountryChoice::Open(const std::string& chosen) {
  Object().Show();
  auto& all = Of<Countries>().Countrys.CountryDetails;
  int place = std::max(0, Of<Countries>().GetCountryIndex(chosen) - 1), count = int(all.size()) - 1;
  list->Show(count, [this, &all, chosen](SceneObject& row, int item) {
    auto& country = all[size_t(item) + 1];
    row.Find("flag")->Get<Text>()->Set(Countries::FlagOf(country.CountryCode));
    row.Find("name")->Get<Text>()->Set(country.CountryName);
    row.Find("tick")->SetShown(country.CountryCode == chosen);
    auto button = row.Get<Button>();
    button->onClick.Clear();
    button->onClick += HandlerOf<>(this, [this, item] { Choose(item + 1); });
  });
  list->Get<Scroll>()->SetPosition(float(place) / float(count));
}

void CountryChoice::Choose(int country) {
  Close();
  onChoice(Of<Countries>().GetCountryCode(country, ""));
}
