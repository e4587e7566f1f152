#pragma once

#include <functional>
#include <string>

#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Covers the screen while something is under way: simply, until whoever showed it hides it, or with a count
// up to a time-out, after which the player can try again or go back.
class GameUIHandler : public WholeRun<GameUIHandler> {
 public:
  void ShowLoading(double timeOut, std::function<void()> onRetry);
  void HideLoading();
  // Nothing else can be tapped from now on; the loader is seen only if it takes long. `source` says in the
  // log who wanted it.
  void ShowSimpleLoading(const std::string& source, bool dark = false);
  void HideSimpleLoading(const std::string& source);
  void HideSimpleLoaderWait(double seconds);  // after so many

  bool IsShowingLoader() const { return loadingPanel->IsActive(); }
  bool IsRetryOn() const { return btnRetry->Object().IsActive(); }
  // The timed form is up: back buttons beneath it don't count.
  bool isLoadOn = false;

  Ref<SceneObject> loadingPanel, imgSpinner;
  Ref<Shade> bg;
  Ref<Text> textStatus, textCenter, textPercentage;
  Ref<Button> btnRetry, btnBack;
  TEMPLATE_FIELDS(loadingPanel, bg, imgSpinner, textStatus, textCenter, textPercentage, btnRetry, btnBack)

 private:
  enum class Form { Simple, Timed, Retry };
  void OnInstance() override;
  void OnFrame() override;
  void Show(Form form, bool dark = false);
  void Appear();
  void OnClickRetry();
  void OnClickBack();
  Routine SetPercentage(double timeOut);
  Routine HideAfter(double seconds);

  std::function<void()> onRetryEvent;
  Routine percentageRoutine, hideRoutine;
};
