#include "net/WebPictures.h"

#include "engine/template/Templates.h"
#include "net/RestAPI.h"

COMPONENT(WebPictures);

void WebPictures::Get(const std::string& address, Taker taker) {
  if (auto picture = here[address].lock()) return taker(picture);
  auto& takers = waiting[address];
  takers.push_back(std::move(taker));
  if (takers.size() > 1) return;
  RestAPI::Download(address,
                    {this,
                     [=, this](const CRestResponse& reply) {
                       OnPicture(address, Art::From(reply.DataAsTexture2D, address));
                     }},
                    {this, [=, this](const CRestErrorResponse&) { OnPicture(address, nullptr); }});
}

void WebPictures::OnPicture(const std::string& address, std::shared_ptr<const Art> picture) {
  here[address] = picture;
  auto takers = std::move(waiting[address]);
  waiting.erase(address);
  for (auto& taker : takers) taker(picture);
}

void WebPictures::Show(const std::string& address, Image& image) {
  wishes[&image] = address;
  Get(address, {&image, [=, this, &image](std::shared_ptr<const Art> picture) {
                  auto wish = wishes.find(&image);
                  if (wish == wishes.end() || wish->second != address) return;
                  wishes.erase(wish);
                  if (picture) image.SetPicture(picture);
                }});
}
