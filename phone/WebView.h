#pragma once

#include <functional>
#include <string>

#include "engine/ui/Button.h"

class WebPage;

// Pages of the web inside the game, over whatever is shown. On a phone its browser draws them; here the game
// does: the address, and what would stand there. For whoever wants the page itself, a button opens the
// player's browser.
class WebView {
 public:
  // `closed` is called when the player is back. False, and nothing happens, for what is no page of the web.
  bool Show(const std::string& address, std::function<void()> closed = {});
  void Hide();
  bool IsShown() const { return bool(page); }

 private:
  Ref<WebPage> page;
};

// The page itself.
class WebPage : public Component {
 public:
  void Load(const std::string& address, std::function<void()> closed);
  void Close();
  TEMPLATE_FIELDS(addressBar, title, content, btnClose, btnOutside)

 private:
  void OpenOutside();
  std::string address;
  std::function<void()> closed;
  Ref<::Text> addressBar, title, content;
  Ref<Button> btnClose, btnOutside;
};
