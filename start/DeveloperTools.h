#pragma once

#include "app/SmallBehaviours.h"
#include "base/Log.h"
#include "engine/core/Singleton.h"
#include "engine/template/Fields.h"
#include "engine/ui/InputField.h"
#include "net/UpdateUserData.h"

struct CRestResponse;

// What those who build and test the game have at hand on every screen: how the connections stand, what
// the analytics were told last, and a spanner that opens their page. There only while the server lets
// developers cheat. The page ends with the log, for who plays on a device without a console.
class DeveloperTools : public WholeRun<DeveloperTools> {
 public:
  Ref<SceneObject> overlay;
  Ref<::Text> Text_SocketState, Text_NetWorkState, Text_Report, Text_Notices, Text_Log;
  Ref<Button> btnTools;
  Ref<VisibilityToggle> page;
  TEMPLATE_FIELDS(overlay, Text_SocketState, Text_NetWorkState, Text_Report, Text_Notices, Text_Log, btnTools,
                  page)

 private:
  void OnStart() override;
  void OnFrame() override;
  void ShowReport(std::string report);
  void Hear(const std::string& line);

  std::string lastLines;  // of the log
  Log::Listener log{[this](Log::Level, const std::string& line) { Hear(line); }};
};

// Chooses among the servers that the game knows. Nobody changes servers while they play for real.
class ServerSelectionLayout : public Component {
 public:
  Ref<DropDown> dropdown;
  Ref<InputField> inputField;  // where the chosen one is
  TEMPLATE_FIELDS(dropdown, inputField)

 private:
  void OnStart() override;
  void OnDisable() override;
  void OnUpdateDropdown(int option);
  void Refresh();
};

// Lets the game believe in troubles of the connection.
class ConnectionSwitches : public Component {
 public:
  Ref<Toggle> heckInternet, TurnOffNet, IsSockethack;
  TEMPLATE_FIELDS(heckInternet, TurnOffNet, IsSockethack)

 private:
  void OnStart() override;
};

// Gives the player any balances, as far as the server allows that.
class UpdateUserAPI : public Component {
 public:
  Ref<::Text> userId;
  Ref<InputField> coins, gems, bricks, energies;
  Ref<Button> btnUpdate;
  TEMPLATE_FIELDS(userId, coins, gems, bricks, energies, btnUpdate)

 private:
  void OnStart() override;
  void OnEnable() override;
  void UpdateUserEconomy();
  void OnUpdateUserEconomy(const CRestResponse& reply);
};

// Whether the device has a network at all, whatever the game server does.
class ExampleInternet : public Component {
 public:
  Ref<::Text> CheckInternetConnected_txt;
  Ref<Image> bgColor;
  TEMPLATE_FIELDS(CheckInternetConnected_txt, bgColor)

 private:
  void OnFrame() override { CheckIsInternetConnected(); }
  void CheckIsInternetConnected();
};

// Deletes the player, at the server and on this device, and ends the game: the next start is a first one.
class DeleteUserTool : public Component {
 public:
  Ref<Button> Btn_DeleteUser, btnReally;  // the second one has to follow
  TEMPLATE_FIELDS(Btn_DeleteUser, btnReally)

 private:
  void OnCreate() override;
  void OnEnable() override { btnReally->Object().Hide(); }
  void Delete();
  void OnDeleted(const CRestResponse&);
  void EmptyDevice();
};
