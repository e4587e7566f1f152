/*
 * Fetches pictures by address and shares them between all who ask. Get looks in memory, then in
 * the optional file, and only then downloads, while later callers for the same address join the
 * waiting list. Show builds on Get and remembers the address each image wants last.
 */
#include "net/WebPictures.h"

#include "base/Files.h"
#include "engine/template/Templates.h"
#include "net/RestAPI.h"

COMPONENT(WebPictures);

void WebPictures::Get(const std::string& address, Taker taker, const std::string& file) {
  // A picture at hand reaches the taker before Get returns, so callers must be ready for that.
  if (auto picture = Kept(address, file)) return taker(picture);
  auto& takers = waiting[address];
  takers.push_back(std::move(taker));
  // The first taker has already started the download.
  if (takers.size() > 1) return;
  RestAPI::Download(address,
                    {this,
                     [=, this](const CRestResponse& reply) {
                       if (!file.empty()) Files::Write(file, reply.DataAsTexture2D->ToPng());
                       OnPicture(address, Art::From(reply.DataAsTexture2D, address));
                     }},
                    {this, [=, this](const CRestErrorResponse&) { OnPicture(address, nullptr); }});
}

std::shared_ptr<const Art> WebPictures::Kept(const std::string& address, const std::string& file) {
  if (auto picture = here[address].lock()) return picture;
  auto bytes = file.empty() ? std::nullopt : Files::Read(file);
  auto texture = bytes ? Texture::FromBytes(*bytes, address) : nullptr;
  auto picture = texture ? Art::From(texture, address) : nullptr;
  here[address] = picture;
  return picture;
}

void WebPictures::OnPicture(const std::string& address, std::shared_ptr<const Art> picture) {
  here[address] = picture;
  // The list is taken out before anyone is called, so a taker may ask for the same address again
  // without disturbing this loop.
  auto takers = std::move(waiting[address]);
  waiting.erase(address);
  for (auto& taker : takers) taker(picture);
}

void WebPictures::Show(const std::string& address, Image& image, const std::string& file) {
  wishes[&image] = address;
  auto show = [=, this, &image](std::shared_ptr<const Art> picture) {
    auto wish = wishes.find(&image);
    // If an image asks for A and then B, a late A finds B as the wish and is ignored.
    if (wish == wishes.end() || wish->second != address) return;
    wishes.erase(wish);
    if (picture) image.SetPicture(picture);
  };
  Get(address, {&image, show}, file);
}
