/*
 * Shows a page inside the game for a web address, with a title and text chosen by how the address
 * ends. Show refuses anything but http and https, closes the page that is open and loads a new
 * one. The close button, the back key and Hide all lead to WebPage::Close, which destroys the page
 * and calls `closed`.
 */
#include "phone/WebView.h"

#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "phone/BackKey.h"

COMPONENT(WebPage);

namespace {

struct Page {
  const char *ending, *title, *text;
};

// The game's own pages, by how their addresses end.
constexpr Page kPages[] = {
    {"/privacy", "settings.privacy", "web.privacy-text"},
    {"/faq", "settings.faq", "web.faq-text"},
    {"/games", "settings.more-games", "web.games-text"},
};
constexpr Page kOther = {"", "web.page", "web.page-text"};

const Page& PageAt(const std::string& address) {
  // The ending must fit exactly: an address with "/faq" at its end gets that page, one with
  // "/faq?x" or "/faq/" gets kOther.
  for (auto& page : kPages)
    if (address.ends_with(page.ending)) return page;
  return kOther;
}

}  // namespace

bool WebView::Show(const std::string& address, std::function<void()> closed) {
  if (!address.starts_with("https://") && !address.starts_with("http://")) return false;
  // An earlier page is closed first, so its `closed` is called before the new page exists.
  Hide();
  page = Of<Templates>().Copy<WebPage>("WebPage", Of<Stage>().Kept());
  if (page) page->Load(address, std::move(closed));
  return IsShown();
}

void WebView::Hide() {
  if (page) page->Close();
  // Let go of here as well, so that IsShown is false as soon as Hide returns.
  page = nullptr;
}

void WebPage::Load(const std::string& from, std::function<void()> call) {
  address = from;
  closed = std::move(call);
  Of<BackKey>().KeepFor(*this, [this] { Close(); });
  btnClose->onClick += Handler(this, &WebPage::Close);
  btnOutside->onClick += Handler(this, &WebPage::OpenOutside);
  const Page& page = PageAt(address);
  addressBar->Set(address);
  title->SetTerm(page.title);
  content->SetTerm(page.text);
}

void WebPage::OpenOutside() {
  Of<Device>().OpenAddress(address);
}

void WebPage::Close() {
  Object().Destroy();
  // Taken out before the call, so closing a second time, even from within the callback, tells
  // nobody twice.
  if (auto tell = std::exchange(closed, {})) tell();
}
