#pragma once

#include "app/GenericEconomyHeaderController.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// The small screens of the map.

// A neighbour greets the player in their first city.
class IntroduceCity : public Component {
 public:
  TEMPLATE_FIELDS(title, okButton)

 private:
  void OnCreate() override;

  Ref<::Text> title;
  Ref<Button> okButton;
};

// Greets the player in each further city when they see it for the first time. Then its bank's pig arrives.
class CityIntroductionScreen : public Component {
 public:
  TEMPLATE_FIELDS(tapToContinueButton, welcome, ftueHand)

 private:
  void OnCreate() override;
  void OnClickTapToContinueButton();

  Ref<Button> tapToContinueButton;
  Ref<::Text> welcome;
  Ref<SceneObject> ftueHand;
};

// Celebrates a finished city before all of its houses, and leads on to the next one by way of the book map.
class CityCompletionScreen : public Component {
 public:
  TEMPLATE_FIELDS(nextButton, bragButton, title, message)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void playLoopSound();
  void OnClickNextButton();
  void OnClickBragButton();

  Ref<Button> nextButton, bragButton;
  Ref<::Text> title, message;
};

// What the business is that the player builds.
class BusinessInfoPopup : public Component {
 public:
  TEMPLATE_FIELDS(title, businessIcon, infoText, closeBtn)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void close();

  Ref<::Text> title, infoText;
  Ref<Image> businessIcon;
  Ref<Button> closeBtn;
};

// The bank is full because its businesses earn more than it holds: what makes it larger, and the way there.
class BusinessExceedPopup : public Component {
 public:
  TEMPLATE_FIELDS(upgradeBtn)

 private:
  void OnCreate() override;
  void upgradeBank();

  Ref<Button> upgradeBtn;
};

// Music, sounds and what else can be switched on the way.
class MetacitySettings : public Component {
 public:
  TEMPLATE_FIELDS(backBtn)

 private:
  void OnCreate() override;
  Ref<Button> backBtn;
};

// What a page over the map has around it: the balances, where nothing is bought, and the way back.
class MapPageFrame : public Component {
 public:
  TEMPLATE_FIELDS(header, btnBack)

 private:
  void OnCreate() override;
  Ref<GenericEconomyHeaderController> header;
  Ref<Button> btnBack;
};
