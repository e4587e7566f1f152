#pragma once

#include "app/Speech.h"
#include "app/WaitingButton.h"
#include "chests/ChestContentsView.h"
#include "chests/SlotsView.h"

class ChestRequests;
namespace GACHA {
struct Slot;
}

// What is known of a chest that sleeps or hatches, and the ways to have it sooner. It hangs over the row of
// chests, with an arrow to its own.
class ChestPopupView : public Component {
 public:
  // The popup that is open goes over to that chest.
  static void Open(const std::string& chestId);
  TEMPLATE_FIELDS(Root, m_DownArrow, slots, contents, title, ChestIcon, lobbyName, m_UnlockTimerObject,
                  ChestDescription, HatchButton, HatchTime, WatchAD, timeText, videosLeft, ParallelUnlockBtn,
                  m_NoUnlockOption, busyChest, busyTime, OpenNow, CostOfOpening, closeBtn, gemUsePopup)

 private:
  void OnCreate() override;
  void Init(const std::string& chestId);
  void SetPopupData();
  void SetPopupDataButtonState(const GACHA::Slot& chest);
  void SetWatchButtonTime(const GACHA::Slot& chest);
  void ShowWhoHatches();

  // Asks the server for it, while the button waits.
  void Ask(Button& button, void (ChestRequests::*request)(const std::string&));
  void OnOpenNow();

  std::string chestId;
  Ref<WaitingButton> asked;  // the last button that was tapped
  Ref<SceneObject> Root, m_DownArrow, m_UnlockTimerObject, m_NoUnlockOption;
  Ref<SlotsView> slots;
  Ref<Speech> gemUsePopup;
  Ref<ChestContentsView> contents;
  Ref<Image> ChestIcon, busyChest;
  Ref<::Text> title, lobbyName, ChestDescription, HatchTime, timeText, videosLeft, busyTime, CostOfOpening;
  Ref<Button> HatchButton, WatchAD, ParallelUnlockBtn, OpenNow, closeBtn;
};
