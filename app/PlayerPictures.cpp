/*
 * Picks the picture for a record by the length of its text, and asks the web only when no local
 * face stands for it.
 */
#include "app/PlayerPictures.h"

#include <fmt/format.h>

#include "app/ChestRewards.h"
#include "app/ItemArt.h"
#include "base/SignInPicture.h"
#include "engine/ui/Image.h"
#include "net/PlayerProfile.h"
#include "net/WebPictures.h"
#include "phone/SignInService.h"

namespace {

std::string AvatarArt(int number) {
  // Number 7 looks for people/07 first.
  std::string art = fmt::format("people/{:02}", number);
  return ArtStore::Has(art) ? art : ItemArt(EquipmentItemType::AVATAR, number);
}

}  // namespace

// The length tells what it is.
void GetProfileImageByPImg(const std::string& pImg, Image& image) {
  constexpr size_t kLongestNumber = 5, kNeither = 20;
  if (pImg.size() == kNeither) return;
  auto web = WebPictures::Instance();
  if (web) web->Leave(image);
  // An empty text ends here as well: atoi makes it 0, so avatar 0 is shown.
  if (pImg.size() <= kLongestNumber) return image.SetArt(AvatarArt(std::atoi(pImg.c_str())));
  auto person = SignInService::Shown(pImg);
  // Avatar 0 fills the image before a web picture is asked for.
  image.SetArt(AvatarArt(person ? person->face : 0));
  if (!person && web && IsSignInPicture(pImg)) web->Show(pImg, image);
}

void SetPlayerProfilePic(Image& image) {
  GetProfileImageByPImg(ThePlayer().ProfileImageData(), image);
}
