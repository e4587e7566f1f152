/*
 * Ties the controls of a sample sheet to what they act on: at the start the slider gets the
 * camera, the toggle the colour of the play button, and two buttons the bubble and the sign-in.
 */
#include "app/spare/SpareBehaviours.h"
#include "engine/template/Templates.h"

// The sheet of the whole kit: moves what doesn't move by itself.
class Gallery : public Component {
 public:
  TEMPLATE_FIELDS(camera, view, isUsable, play, speak, bubble, games, signIn)

 private:
  void OnStart() override {
    view->onChange += Handler(this, &Gallery::Look);
    isUsable->onChange += Handler(this, &Gallery::GreyOut);
    speak->onClick += Handler(bubble.get(), &VisibilityToggle::BtnClick);
    signIn->onClick += Handler(this, &Gallery::SignIn);
  }
  // A slider at 0.5 puts the camera at x = 500.
  void Look(float place) { camera->SetPosition({place * 1000, 0}); }
  void GreyOut(bool on) { on ? play->ResetColor() : play->ChangeColor(); }
  void SignIn() {
    isSignedIn = !isSignedIn;
    // Signing out is reported as a missing name, not an empty one.
    games->SignInCallback(isSignedIn ? std::optional<std::string>("Maximiliana") : std::nullopt);
  }

  Ref<SceneObject> camera;
  Ref<Slider> view;
  Ref<Toggle> isUsable;
  Ref<GreyOutButtons> play;
  Ref<Button> speak, signIn;
  Ref<VisibilityToggle> bubble;
  Ref<GooglePlayScript> games;
  bool isSignedIn = false;
};
COMPONENT(Gallery);
