#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Takes the picture of a finished city out of the book, so that it can be looked at.
class RevisitingCityPhotos : public Component {
 public:
  void Show(const Image& from, const std::string& city);
  void Hide();
  bool IsOpen() const { return photoImage->Object().IsShown(); }
  TEMPLATE_FIELDS(photoImage, PhotoFrame, goTo, ClosedButton, cityName, cgBatchMark, cgCityName, cgTapToClose)

 private:
  void OnCreate() override;
  void OnEnable() override { Clear(); }
  void OnArrived();
  void Clear();

  Ref<Image> photoImage;
  Ref<SceneObject> goTo;
  Ref<Button> ClosedButton;
  Ref<::Text> cityName;
  Ref<Fader> PhotoFrame, cgBatchMark, cgCityName, cgTapToClose;
};
