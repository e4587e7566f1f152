/*
 * Draws a picture, or a part of it, in its object's rectangle. The picture comes from ArtStore by
 * name or is handed in directly; both ways end in the one pointer that Draw reads, and without a
 * picture nothing is drawn. SetPicture and SetFill call Changed just when something differs.
 */
#include "engine/ui/Image.h"

#include "engine/template/Templates.h"

WIDGET("image", Image);
WIDGET("shade", Shade);
WIDGET("taps", TapArea);

void Image::OnCreate() {
  if (!picture) picture = ArtStore::Find(art);
  if (Object().Size() == Vec2{}) TakeNativeSize();
}

void Image::SetArt(const std::string& to) {
  if (art == to && picture) return;
  art = to;
  SetPicture(to.empty() ? nullptr : ArtStore::Find(to));
}

void Image::SetPicture(std::shared_ptr<const ::Art> to) {
  if (picture == to) return;
  picture = std::move(to);
  Changed();
}

void Image::TakeNativeSize() {
  if (picture) Object().SetSize(picture->size);
}

void Image::SetFill(float to) {
  if (amount == to) return;
  amount = to;
  Changed();
}

Tween FillTo(Image& i, float to, double seconds) {
  return Tween(i, std::function([&i] { return i.FillAmount(); }),
               std::function([&i](float a) { i.SetFill(a); }), to, seconds);
}

void Image::Draw(Canvas& canvas, const DrawPlace& view) const {
  if (!picture) return;
  Rect place = Object().Bounds();
  if (keep && !picture->IsSliced()) {
    // The smaller scale wins, so nothing sticks out: 100 by 50 in a place of 200 by 200 becomes
    // 200 by 100, centred.
    float scale = std::min(place.w / picture->size.x, place.h / picture->size.y);
    Vec2 size = picture->size * scale, middle = place.Center();
    place = {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
  }
  FillKind from = fill;
  Affine toScreen = view.toScreen;
  if (Of<Templates>().Turns(Object())) {
    // Flips about the middle of the place: with the middle at 50, what was at 30 lands at 70.
    if (picture->turns) toScreen = toScreen * Affine{-1, 0, 0, 1, 2 * place.Center().x, 0};
    if (fill == FillKind::FromLeft) from = FillKind::FromRight;
    if (fill == FillKind::FromRight) from = FillKind::FromLeft;
  }
  canvas.Picture(*picture, toScreen, place,
                 {color.Faded(view.opacity), tiled, light, corner, from, amount, sliceScale});
}
