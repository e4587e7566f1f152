/*
 * Draws one choice of the profile's editor, a picture alone or within a frame, and marks it when
 * chosen.
 */
#include "social/profile/ProfileChoice.h"

#include "app/PlayerPictures.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"

COMPONENT(ProfileChoice);

void ProfileChoice::ShowPicture(const std::string& pImg, const char* from) {
  GetProfileImageByPImg(pImg, *picture);
  source->Object().SetShown(from != nullptr);
  if (from) source->SetArt(from);
}

void ProfileChoice::ShowFramed(const std::string& pImg, int frameId) {
  // Names no origin, so the mark of an earlier picture is hidden.
  ShowPicture(pImg);
  ShowFrame(*rim, frameId);
}

void ProfileChoice::SetChosen(bool on) {
  glow->SetShown(on);
  tick->SetShown(on);
}
