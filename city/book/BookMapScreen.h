#pragma once

#include "city/book/CityScript.h"
#include "city/book/EnvelopeFliesOut.h"
#include "city/book/RevisitingCityPhotos.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Scroll.h"

// The book of all cities. Who opens it on the map sees how far they have come, and can look at what is
// finished. Who has just finished a city is shown how its picture turns out, how the way goes on to the next
// one, and what the finished one brings; then it leads there.
class BookMapScreen : public Component {
 public:
  TEMPLATE_FIELDS(BackButton, nextButton, ScrollView, progress, slider, txtCountaryCount, book, photos,
                  letters)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  void OnFrame() override;

  void SetUpUI();
  void ShowProgress();
  void LoadContries();
  void ShowCurrent();
  Routine SetCityPregress();
  void OnCityTapped(size_t index);
  void OnLetterTapped(size_t index);
  void SetLocationPin(CityScript& city, bool cityToCity);
  void BackToMenu();
  Routine Close();
  void LeaveForNextCity();

  Ref<Button> BackButton, nextButton;
  Ref<Scroll> ScrollView;
  Ref<SceneObject> progress;
  Ref<Image> slider;
  Ref<::Text> txtCountaryCount;
  Ref<Animator> book;
  Ref<RevisitingCityPhotos> photos;
  Ref<EnvelopeFliesOut> letters;
  Ref<CountryScript> page;
  float defaultContentHeight = 0;
  bool isVisit = true;
  Ref<CityScript> completedCityScript, unlockCityScript;  // while it shows how the way goes on
};
