#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/sound/Mixer.h"
#include "engine/ui/Button.h"
#include "phone/AdNetwork.h"

// What the stand-ins advertise. All of it is made up.
struct AdProduct {
  const char* id;     // of its picture "ads/ID" and its slogan "ads.slogan-ID"
  const char* brand;  // the same in every language
  Color color;
  bool forPlayers;  // what somebody who plays on the phone may like

  // One after the other; with personal ads only what suits the player.
  static const AdProduct& Next(bool personal);
};

// A product as an ad shows it, in any format.
class AdView : public Component {
 public:
  void Present(const AdProduct& product);

  Event<> onTapped;
  Ref<Image> picture;
  Ref<Shade> back;
  Ref<::Text> brand, slogan, notice;
  Ref<Button> btnGet;
  TEMPLATE_FIELDS(picture, back, brand, slogan, notice, btnGet)

 private:
  void OnStart() override { btnGet->onClick += Handler(this, &AdView::SayItIsMadeUp); }
  void SayItIsMadeUp();
};

// The strip at the foot of the screen: all scenes make room for it.
class AdStrip : public Component {
 private:
  void OnEnable() override;
  void OnDisable() override;
};

// An ad over the whole screen, with a sound of its own and nothing else to be heard. A page can be closed
// after a few seconds. A video pays at its end and then goes by itself; leaving it earlier means to go
// without.
class AdPage : public Component {
 public:
  void Play(bool isVideo, const std::vector<AdManner>& manners, NetworkAd::Tell tell);

  Ref<Button> btnClose, btnStay, btnLeave;
  Ref<SceneObject> counter, question, earned, faces;
  Ref<::Text> seconds, reward;
  Ref<Image> progress;
  TEMPLATE_FIELDS(btnClose, btnStay, btnLeave, counter, question, earned, faces, seconds, reward, progress)

 private:
  void OnFrame() override;
  void OnDestroy() override;
  Routine BringIn();
  Routine Pay();
  void ShowTime();
  void Tap() { Tell(AdEvent::Clicked); }
  void AskToLeave();
  void Stay() { question->Hide(); }
  void Close() { Object().Destroy(); }
  void Tell(AdEvent event);
  bool CanClose() const { return isVideo || isPaid || played >= length; }

  NetworkAd::Tell tell;
  std::optional<SoundSource> sound;
  bool isVideo = false, isPaid = false, isMuddled = false;
  double played = 0, length = 0;
};
