#pragma once

#include <vector>

#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"

// A panel inside a screen.
class View : public Component {
 public:
  bool Visible() const { return visible; }
  virtual void Initialize() = 0;
  virtual void Show() { ToggleView(true); }
  virtual void Hide() { ToggleView(false); }
  void ToggleView(bool shown);
  // The back key, for a panel that it closes.
  virtual void EscapeKey() {}

 private:
  bool visible = false;
};

// The panels of one area: one is current, and it remembers those that it replaced.
class ViewManager : public Component {
 public:
  static Ref<ViewManager> Instance() { return Of<SharedInstance<ViewManager>>().instance; }

  void Init();
  // On top, the current one stays to be seen; remembered, ShowLast brings it back.
  void Show(View& view, bool pushOnTop = false, bool remember = true);
  template <class T>
  void Show(bool pushOnTop = false, bool remember = true) {
    for (auto& view : std::vector(_Views))
      if (auto wanted = dynamic_cast<T*>(view.get())) Show(*wanted, pushOnTop, remember);
  }
  void ShowLast();
  template <class T>
  T* GetView() const {
    for (auto& view : _Views)
      if (auto wanted = dynamic_cast<T*>(view.get())) return wanted;
    return nullptr;
  }
  // The first open panel besides the starting one.
  View* GetEnabledView() const;
  // The last open panel of all.
  View* GetEnabledViewNew() const;

  Ref<View> currentView, m_StartingView;
  std::vector<Ref<View>> _Views;
  TEMPLATE_FIELDS(_Views)
  OPTIONAL_FIELDS(m_StartingView)

 private:
  void OnCreate() override { Of<SharedInstance<ViewManager>>().instance = this; }
  std::vector<Ref<View>> history;
};
