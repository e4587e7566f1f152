#pragma once

#include <vector>

#include "app/Singleton.h"
#include "app/config/NewPopupOrderConfig.h"

// What opens by itself when the player comes to the menu: one popup after another, in the configuration's
// order. Each takes its data from the head of the list and, when it closes, lets the next one in.
class PopupOrderManager : public Singleton<PopupOrderManager> {
 public:
  // Begins the list anew with all that is due now.
  void AddPopupsToList();
  void ExecutePopupList();
  // The player leaves: closes every popup, whoever opened it.
  void HideAllPopupsFromTheList();
  // The popup that this list has opened is closed; one that somebody else opened doesn't count.
  void OnClosed(POPUPORDER kind);
  const PopupData* Head() const { return popupList.empty() ? nullptr : &popupList.front(); }

 private:
  void OnStart() override { AddPopupsToList(); }
  std::vector<PopupData> popupList;
  bool isOpen = false;
};
