/*
 * Lays a copy of a city's picture over the one in the book and flies it to goTo while its frame
 * fades in. The name, the mark and the closing button wait for OnArrived. Hide shrinks the photo
 * away where it is, and Clear then puts everything out of sight.
 */
#include "city/book/RevisitingCityPhotos.h"

#include "engine/template/Templates.h"

COMPONENT(RevisitingCityPhotos);

namespace {
constexpr double kFlies = 0.25;
}

void RevisitingCityPhotos::OnCreate() {
  ClosedButton->onClick += Handler(this, &RevisitingCityPhotos::Hide);
}

void RevisitingCityPhotos::Show(const Image& from, const std::string& city) {
  cityName->Set(city);
  for (auto& group : {PhotoFrame, cgBatchMark, cgCityName, cgTapToClose}) {
    group->Object().Show();
    group->SetOpacity(0);
  }
  FadeTo(*PhotoFrame, 1, kFlies);
  SceneObject& photo = photoImage->Object();
  photoImage->SetArt(from.Art());
  photoImage->TakeNativeSize();
  // Hide has faded this same image to 0, so it must be made visible again for the next city.
  photoImage->SetOpacity(1);
  photo.Show();
  photo.SetWorldPosition(from.Object().WorldPosition());
  // Starts with the scale that the picture's parent has in the book, and grows or shrinks from
  // there to 1.
  photo.SetScale(from.Object().Parent()->Scale());
  ScaleTo(photo, 1, kFlies).With(Ease::OutBack);
  MoveWorldTo(photo, goTo->WorldPosition(), kFlies).With(Ease::OutQuad).OnDone([this] { OnArrived(); });
}

void RevisitingCityPhotos::OnArrived() {
  ClosedButton->Object().Show();
  for (auto& group : {cgBatchMark, cgCityName, cgTapToClose}) FadeTo(*group, 1, kFlies);
}

void RevisitingCityPhotos::Hide() {
  Of<Tweens>().Kill(photoImage->Object());  // perhaps it was still on its way
  ClosedButton->Object().Hide();
  for (auto& group : {cgBatchMark, cgCityName, cgTapToClose}) group->Object().Hide();
  FadeTo(*PhotoFrame, 0, kFlies);
  FadeTo(*photoImage, 0, kFlies);
  // Until Clear runs the photo is still shown, so IsOpen stays true. If Hide is called again
  // meanwhile, the Kill above drops this Clear along with the shrinking, and both begin anew.
  ScaleTo(photoImage->Object(), 0, kFlies).With(Ease::InBack).OnDone([this] { Clear(); });
}

void RevisitingCityPhotos::Clear() {
  for (auto& group : {PhotoFrame, cgBatchMark, cgCityName, cgTapToClose}) group->Object().Hide();
  photoImage->Object().Hide();
  ClosedButton->Object().Hide();
}
