#include "net/SocketController.h"

#include "base/Log.h"
#include "engine/Engine.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"

namespace {

struct Table {
  std::map<ESocketCallType, Event<const std::string&>> handlers;
};

std::string Decipher(const Json& data) {
  if (data.IsNull()) return {};
  std::string text = data.IsText() ? data.Text() : data.Dump();
  return text.empty() ? text : CBestHttpNetworkManager::Instance()->Cipher().DecryptStr(text);
}

}  // namespace

void SocketController::AddRegisterEvent(ESocketCallType event, SocketCallback handler) {
  Of<Table>().handlers[event] += std::move(handler);
}

void SocketController::RegisterAllEvents() {
  auto socket = CSocketHandler::Instance()->socketObj;
  if (!socket) return;
  // All of them: whoever wants to hear may come later.
  for (ESocketCallType event : AllOf<ESocketCallType>())
    socket->On(std::to_string(int(event)),
               [event, run = &::Run::Current()](const Json& arguments, SocketAck) {
                 run->Guard("a pushed event", nullptr, [&] {
                   std::string text = Decipher(arguments[0]);
                   Log::Info("Socket Controller : Received Event : {}", NameOf(event));
                   Of<Table>().handlers[event](text);
                 });
               });
}

void SocketController::Emit(ESocketCallType event, const std::string& data, SocketCallback acknowledged) {
  auto handler = CSocketHandler::Instance();
  if (!handler || !handler->socketObj) return;
  Log::Info("Socket Controller : Emit Call : {} = {}", NameOf(event), int(event));
  Json arguments = Json::MakeArray();
  if (!data.empty()) arguments.Add(CBestHttpNetworkManager::Instance()->Cipher().Envelope(data));
  handler->socketObj->Emit(
      std::to_string(int(event)), arguments,
      [=, run = &::Run::Current(), sent = TheLoop().Now()](const Json& reply) {
        run->Guard("an acknowledgement", nullptr, [&] {
          std::string result = "{\"status\":\"" + std::to_string(reply[0]["status"].Int()) +
                               "\",\"data\":" + AsJsonValue(Decipher(reply[0]["data"])) + "}";
          if (auto socket = CSocketHandler::Instance())
            socket->UpdateLastPingTime(int((TheLoop().Now() - sent) * 1000), NameOf(event));
          acknowledged(result);
        });
      });
}
