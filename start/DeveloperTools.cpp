/*
 * Gives testers an overlay and small tools over the running game: connection state and log, choice
 * of server, switches for the network, and requests that change or delete the player. The
 * components don't call each other; they work through shared services such as
 * CBestHttpNetworkManager, AppManager and LoginManager. The overlay and the reports follow
 * activeCheat, asked anew each time, while the server selection hides itself on production.
 */
#include "start/DeveloperTools.h"

#include <algorithm>

#include "account/LoginManager.h"
#include "app/FailedRequest.h"
#include "app/ToastManager.h"
#include "base/Files.h"
#include "base/Log.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"
#include "phone/AnalyticsService.h"
#include "phone/LocalNotices.h"
#include "start/AppManager.h"

COMPONENT(DeveloperTools);
COMPONENT(ServerSelectionLayout);
COMPONENT(ConnectionSwitches);
COMPONENT(UpdateUserAPI);
COMPONENT(ExampleInternet);
COMPONENT(DeleteUserTool);

namespace {

constexpr Color kOn{0, 1, 0, 1}, kOff{1, 0, 0, 1};

void ShowState(Text& line, const char* what, bool isConnected) {
  line.Set(fmt::format("{} : {}", what, isConnected ? "Connected" : "Disconnected"));
  line.SetTint(isConnected ? kOn : kOff);
}

}  // namespace

void DeveloperTools::OnStart() {
  btnTools->onClick += Handler(page.get(), &VisibilityToggle::BtnClick);
  Of<AnalyticsService>().onReport += Handler(this, &DeveloperTools::ShowReport);
}

void DeveloperTools::OnFrame() {
  auto network = CBestHttpNetworkManager::Instance();
  overlay->SetShown(network->activeCheat());
  if (!overlay->IsShown()) return;
  auto internet = InternetReachability::Instance();
  ShowState(*Text_SocketState, "Socket", internet->IsLive());
  ShowState(*Text_NetWorkState, "Internet", internet->IsReachable());
  Text_Notices->Set(Of<LocalNotices>().List());
  Text_Log->Object().SetShown(network->CurrentSelectedServer()->activeReporter);
  Text_Log->Set(lastLines);
}

void DeveloperTools::Hear(const std::string& line) {
  constexpr size_t kKept = 2000;  // characters
  lastLines += line + "\n";
  // Cuts at a line's end, so the text doesn't start in the middle of a line. At 2100 characters
  // the search starts at 100; a break at 130 removes 131 and leaves 1969. The newline just added
  // means one is always found, and a single line over the limit removes everything.
  if (lastLines.size() > kKept) lastLines.erase(0, lastLines.find('\n', lastLines.size() - kKept) + 1);
}

void DeveloperTools::ShowReport(std::string report) {
  if (!CBestHttpNetworkManager::Instance()->activeCheat()) return;
  Log::Info("{}", report);
  Text_Report->Set(report);
}

void ServerSelectionLayout::OnStart() {
  auto network = CBestHttpNetworkManager::Instance();
  auto server = network->CurrentSelectedServer();
  if (!server || server->m_ServerType == ServerType::Production) return Object().Hide();
  std::vector<DropDown::Option> options;
  // Kept in the order of Servers(), because Refresh and OnUpdateDropdown use the option's number
  // as an index there.
  for (auto& known : network->Servers()) options.push_back({NameOf(known.m_ServerType), ""});
  dropdown->SetOptions(options);
  // Done before onChange is joined, so that setting the first choice can't start a change of
  // server.
  Refresh();
  dropdown->onChange += Handler(this, &ServerSelectionLayout::OnUpdateDropdown);
}

void ServerSelectionLayout::Refresh() {
  auto network = CBestHttpNetworkManager::Instance();
  auto server = network->CurrentSelectedServer();
  // The selected server is a pointer into Servers(), so its distance from the start is the
  // option's number: the third gives 2.
  dropdown->Choose(int(server - network->Servers().data()));
  inputField->SetValue(server->GetBaseURL());
}

void ServerSelectionLayout::OnUpdateDropdown(int option) {
  auto network = CBestHttpNetworkManager::Instance();
  auto& chosen = network->Servers()[size_t(option)];
  // Choosing the server in use must not end the session. This also stops a change that Refresh
  // itself may set off.
  if (&chosen == network->CurrentSelectedServer()) return;
  Log::Info("Updating Server");
  // Saves and applies the choice, so that Refresh below shows the new server.
  AppManager::Instance()->SetServerType(chosen.m_ServerType);
  Refresh();
  // Without a token there is no session to replace.
  if (network->m_AuthToken.empty()) return;
  // That was a session of the one before.
  LoginManager::Instance()->ForgetPlayer();
  LoginManager::Instance()->LoginClicked();
}

void ServerSelectionLayout::OnDisable() {
  auto app = AppManager::Instance();
  if (!app) return;  // the game ends
  app->SetGameValueAsPerConfig();
  app->OnSetServer();
}

void ConnectionSwitches::OnStart() {
  // Each toggle is paired with a pointer to its own member of InternetReachability, so a new
  // switch is one more pair.
  for (auto [toggle, flag] : {std::pair(heckInternet, &InternetReachability::heckInternet),
                              {TurnOffNet, &InternetReachability::TurnOffNet},
                              {IsSockethack, &InternetReachability::IsSockethack}})
    toggle->onChange +=
        HandlerOf<bool>(this, [flag](bool on) { (*InternetReachability::Instance()).*flag = on; });
}

void UpdateUserAPI::OnStart() {
  btnUpdate->onClick += Handler(this, &UpdateUserAPI::UpdateUserEconomy);
}

void UpdateUserAPI::OnEnable() {
  auto& profile = ThePlayer();
  userId->Set(profile.UserId());
  coins->SetValue(std::to_string(profile.coins));
  gems->SetValue(std::to_string(profile.gems));
  bricks->SetValue(std::to_string(profile.bricks));
  energies->SetValue(std::to_string(profile.energies));
}

void UpdateUserAPI::UpdateUserEconomy() {
  UpdateUserData updateUserData{userId->Shown(), coins->Value(), gems->Value(), bricks->Value(),
                                energies->Value()};
  RestAPI::Call(NetworkConstant::updateUser, "POST", updateUserData,
                Handler(this, &UpdateUserAPI::OnUpdateUserEconomy), {this, ShowStatus});
}

void UpdateUserAPI::OnUpdateUserEconomy(const CRestResponse& reply) {
  Log::Info("OnUpdateUserEconomy, Status Code : {}", reply.Status);
  Log::Info("OnUpdateUserEconomy, Data : {}", reply.Data);
  // The reply is only logged; the profile is asked for again to bring in the server's numbers.
  LoginManager::Instance()->GetUserProfile();
}

void ExampleInternet::CheckIsInternetConnected() {
  // Asks the device itself, not InternetReachability as the overlay does, so the two can differ.
  bool isConnected = Of<Device>().hasNetwork;
  CheckInternetConnected_txt->Set(isConnected ? "True" : "False");
  bgColor->SetTint(isConnected ? kOn : kOff);
}

void DeleteUserTool::OnCreate() {
  // Deleting takes two taps: this one only uncovers the second button, and Delete hides it again.
  Btn_DeleteUser->onClick += {this, [this] { btnReally->Object().Show(); }};
  btnReally->onClick += Handler(this, &DeleteUserTool::Delete);
}

void DeleteUserTool::Delete() {
  btnReally->Object().Hide();
  RestAPI::Call(NetworkConstant::deleteUser, "POST", SetUserIds{ThePlayer().UserId()},
                Handler(this, &DeleteUserTool::OnDeleted), {this, ShowStatus});
}

void DeleteUserTool::OnDeleted(const CRestResponse&) {
  constexpr double kToBeRead = 1.5;
  ToastManager::Instance()->ShowToast("USER DELETED");
  // The wait leaves time to read the toast, since EmptyDevice ends the game.
  CallLater(kToBeRead, &DeleteUserTool::EmptyDevice);
}

void DeleteUserTool::EmptyDevice() {
  auto& device = Of<Device>();
  ThePlayer().DeleteConfig();
  device.Plain().DeleteAll();
  device.Protected().DeleteAll();
  // Overwritten with a default record rather than removed. If that fails, it is logged and the
  // game quits all the same.
  if (!Files::Write(device.DataFolder() + "/userdata.txt", ToJson(SetUserIds())))
    Log::Error("Disk is full : the player's id stays in userdata.txt");
  device.Quit();
}
