#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"

// All countries in a long list over the page, from which one is taken.
class CountryChoice : public Component {
 public:
  void Open(const std::string& chosen);
  void Close() { Object().Hide(); }
  Event<std::string> onChoice;  // its code
  TEMPLATE_FIELDS(list, btnCloseCountries)

 private:
  void OnCreate() override;
  void Choose(int country);
  Ref<LongList> list;
  Ref<Button> btnCloseCountries;
};
