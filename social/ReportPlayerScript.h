#pragma once

#include <array>
#include <string>

#include "engine/ui/Button.h"

struct CRestErrorResponse;

// Complains to the server of another player at the table. `OfPlayer<Reports>()` knows of whom the player has
// done so.
class ReportPlayerScript : public Component {
 public:
  struct Culprit {
    std::string userId, name, pImg;
    int frameId = 0;
  };
  static void Open(const Culprit& culprit);
  TEMPLATE_FIELDS(profileImage, imgFrame, Username, tglProfilePic, tglProfileName, tglAbusiveChat, submitBtn)

 private:
  void OnCreate() override;
  void SetReportPlayerData(const Culprit& culprit);
  void SubmitBtnStatus();
  void SubmitReport();
  void OnRefused(const CRestErrorResponse& reply);
  void End(const char* message);

  std::array<Ref<Toggle>, 3> Reasons() const { return {tglProfilePic, tglProfileName, tglAbusiveChat}; }

  std::string culpritId;
  Ref<Image> profileImage, imgFrame;
  Ref<::Text> Username;
  Ref<Toggle> tglProfilePic, tglProfileName, tglAbusiveChat;
  Ref<Button> submitBtn;
};
