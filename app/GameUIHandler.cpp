/*
 * Drives one loading panel through three forms. ShowLoading puts up the timed one and starts
 * SetPercentage, which ends in the retry form; ShowSimpleLoading stops that count and puts up the
 * simple one. Each way of hiding ends in HideLoading, which stops the count and a fade-in still to
 * come.
 */
#include "app/GameUIHandler.h"

#include "app/ToastManager.h"
#include "base/Log.h"
#include "engine/core/Scenes.h"
#include "engine/template/Templates.h"
#include "net/InternetReachability.h"

COMPONENT(GameUIHandler);

void GameUIHandler::OnInstance() {
  btnRetry->onClick += {this, &GameUIHandler::OnClickRetry};
  btnBack->onClick += {this, &GameUIHandler::OnClickBack};
  // Whoever showed it may have gone with the scene, and would never hide it.
  Of<Scenes>().onLoaded += {this, [this](std::string) { HideSimpleLoading("a change of scene"); }};
}

// What can't be tapped isn't left by the back key either.
void GameUIHandler::OnFrame() {
  if (IsShowingLoader()) Of<Input>().TakeBack();
}

void GameUIHandler::Show(Form form, bool dark) {
  constexpr double kUnnoticed = 0.5;
  bg->SetOpacity(dark ? 0.95f : 0.8f);
  bool isNew = !loadingPanel->IsShown();
  loadingPanel->Show();
  // A simple loader starts transparent, yet active, and fades in after half a second, so a short
  // wait shows nothing. If the panel is already up, its opacity stays and no second Appear is
  // queued.
  if (isNew && form == Form::Simple) {
    loadingPanel->Get<Fader>()->SetOpacity(0);
    CallLater(kUnnoticed, &GameUIHandler::Appear);
  } else if (form != Form::Simple) {
    // The timed and retry forms are seen at once, so a fade-in pending from a simple loader is
    // dropped.
    CancelCalls(&GameUIHandler::Appear);
    loadingPanel->Get<Fader>()->SetOpacity(1);
  }
  imgSpinner->SetShown(form != Form::Retry);
  textStatus->Object().SetShown(form == Form::Timed);
  textPercentage->Object().SetShown(form == Form::Timed);
  for (SceneObject* shown : {&textCenter->Object(), &btnRetry->Object(), &btnBack->Object()})
    shown->SetShown(form == Form::Retry);
}

void GameUIHandler::Appear() {
  FadeTo(*loadingPanel->Get<Fader>(), 1, 0.2);
}

void GameUIHandler::ShowLoading(double timeOut, std::function<void()> onRetry) {
  Log::Info("Show Loader");
  isLoadOn = true;
  onRetryEvent = std::move(onRetry);
  Show(Form::Timed);
  // An earlier count must not go on beside the new one, writing its own percentages and bringing
  // up the retry form at its own time.
  percentageRoutine.Stop();
  percentageRoutine = SetPercentage(timeOut);
}

void GameUIHandler::HideLoading() {
  isLoadOn = false;
  percentageRoutine.Stop();
  CancelCalls(&GameUIHandler::Appear);
  loadingPanel->Hide();
}

Routine GameUIHandler::SetPercentage(double timeOut) {
  // A timeOut of 8 shows 0, 12, 25 and so on to 87, a second apart, and then the retry form; 100
  // is never shown. With 0 or less the retry form comes at once.
  for (int elapsed = 0; elapsed < timeOut; ++elapsed) {
    textPercentage->Set(std::to_string(int(elapsed / timeOut * 100)));
    co_await Seconds(1);
  }
  Show(Form::Retry);
}

void GameUIHandler::ShowSimpleLoading(const std::string& source, bool dark) {
  if (!source.empty()) Log::Info("Show simple loader from : {}", source);
  percentageRoutine.Stop();
  Show(Form::Simple, dark);
}

void GameUIHandler::HideSimpleLoading(const std::string& source) {
  if (!IsShowingLoader()) return;
  if (!source.empty()) Log::Info("Hiding simple loader from : {}", source);
  HideLoading();
}

void GameUIHandler::HideSimpleLoaderWait(double seconds) {
  // A new wait replaces the one before; with no loader up, none is started.
  hideRoutine.Stop();
  if (IsShowingLoader()) hideRoutine = HideAfter(seconds);
}

Routine GameUIHandler::HideAfter(double seconds) {
  co_await Seconds(seconds);
  HideSimpleLoading("HideSimpleLoaderWait");
}

void GameUIHandler::OnClickRetry() {
  // Calls a copy, because the retry may call ShowLoading, which replaces onRetryEvent while it
  // still runs.
  if (auto retry = onRetryEvent) retry();
}

void GameUIHandler::OnClickBack() {
  if (!InternetReachability::Instance()->IsReachable())
    ToastManager::Instance()->ShowToast("Internet not available!");
  HideLoading();
}
