#pragma once

#include "app/Scenes.h"
#include "app/WaitingButton.h"
#include "engine/core/Singleton.h"
#include "engine/sound/Mixer.h"
#include "engine/template/Fields.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Button.h"

class RaidPlayer;
enum class EConEnums;
struct CRestResponse;
struct CRestErrorResponse;
struct RaidRevengeData;

// The screens of a raid, by their numbers.
enum class ScreenName { PlayRaid = 100, RaidResultPopUp = 101, RevengeList = 102 };
constexpr EScene SceneOf(ScreenName) {
  return EScene::Raid;
}

// The ship lies before somebody's bank, and a tap on Fire decides. Until then the player may choose somebody
// to take revenge on instead. A shot that the server refuses costs nothing and leads back to the map; one
// that it doesn't answer can be fired again.
class PlayRaidScreenController : public Singleton<PlayRaidScreenController> {
 public:
  void OnClickFireButton();
  bool IsTutorial() const { return isTutorial; }
  // The shot goes to this one.
  void UpdateOpponentProfileData(const RaidRevengeData& revenge);
  // Whether the player may go on. If not, they are asked to wait for the connection, and `again` is called
  // when they want to try once more.
  static bool IsConnected(EConEnums placement, HandlerOf<> again);

  TEMPLATE_FIELDS(animator, opponentPlayerPanel, opponentPlayerCoin, fireButton, Btn_Revenge, revengeCount)

 private:
  void OnInstance() override;
  void OnStart() override;
  void OnFrame() override;
  void OnDestroy() override;
  void ShowOpponentProfileData(const std::string& name, const std::string& pImg, int frameId, int balance);
  Routine PlayWaitingSounds();
  void BtnAct_RevengeList();
  void ShowRevengeCount();
  void OnResponseRaidLaunchSucess(const CRestResponse& reply);
  void OnResponseRaidLaunchFail(const CRestErrorResponse& reply);
  Routine PlayRaid(std::string animation);

  bool isTutorial = false;  // free; as a step it is over once the answer comes
  bool fireButtonClicked = false;
  bool isAnswerLost = false;  // of the first shot, which may have cost its energy
  SoundSource audioSource = Of<Mixer>().NewSource();
  Ref<Animator> animator;
  Ref<RaidPlayer> opponentPlayerPanel;
  Ref<::Text> opponentPlayerCoin, revengeCount;
  Ref<WaitingButton> fireButton;
  Ref<Button> Btn_Revenge;
};

// What the raid has brought flies to the player's balances; then the way leads back to the map. After a win
// there is time to tell friends of it, and a tap beside that goes on at once.
class RaidResultPopUpController : public Component {
 public:
  TEMPLATE_FIELDS(resultTitle, pig, confetti, raidedCoinsIcon, raidedCoinsLabel, raidedStarIcon, touch,
                  BtnShare, btnMap)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnStart() override;
  Routine ShowResult(int coins, double lasts, bool isTutorial);
  void GoOn();

  Ref<::Text> resultTitle, raidedCoinsLabel;
  Ref<Image> pig;
  Ref<SceneObject> confetti, raidedCoinsIcon, raidedStarIcon;
  Ref<Button> touch, BtnShare, btnMap;
};
