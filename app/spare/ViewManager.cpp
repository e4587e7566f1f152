/*
 * Shows the panels of one area and keeps a history of those replaced, which ShowLast takes from
 * the end.
 */
#include "app/spare/ViewManager.h"

#include "engine/template/Templates.h"

COMPONENT(ViewManager);

void View::ToggleView(bool shown) {
  visible = shown;
  Object().SetShown(shown);
}

void ViewManager::Init() {
  for (auto& view : _Views) view->Initialize();
  if (m_StartingView) Show(*m_StartingView);
}

void ViewManager::Show(View& view, bool pushOnTop, bool remember) {
  if (currentView && remember) history.push_back(currentView);
  // Hidden before the new one is shown, so that a panel shown again in its own place ends up
  // visible.
  if (currentView && !pushOnTop) currentView->Hide();
  view.Show();
  currentView = &view;
}

void ViewManager::ShowLast() {
  // Drops panels that are gone, so the last entry can be shown.
  std::erase_if(history, [](auto& view) { return !view; });
  if (history.empty()) return;
  Ref<View> last = history.back();
  history.pop_back();
  // Not remembered, or the next ShowLast would come back to the panel just left.
  Show(*last, true, false);
}

View* ViewManager::GetEnabledView() const {
  for (auto& view : _Views)
    if (view && view != m_StartingView && view->Visible()) return view.get();
  return nullptr;
}

View* ViewManager::GetEnabledViewNew() const {
  View* last = nullptr;
  for (auto& view : _Views)
    if (view && view->Visible()) last = view.get();
  return last;
}
