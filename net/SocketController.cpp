/*
 * Sends and receives numbered events over the live socket, with payloads enciphered on the way out
 * and deciphered on the way in. A pushed event goes through the handler table, which is looked up
 * on arrival. A request goes out through Emit; if it has a time limit, an entry in the pending map
 * stands for it, and whichever comes first, answer or timer, removes the entry and calls back.
 * RegisterAllEvents works on the current socket object, so each new one needs the call again.
 */
#include "net/SocketController.h"

#include "base/Log.h"
#include "engine/Engine.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/ProfileChanges.h"

namespace {

constexpr int kTrouble = 500;

struct Table {
  std::map<ESocketCallType, Event<const std::string&>> handlers;
};

// The time limits of what hasn't been answered yet.
struct Limits {
  std::map<int64_t, Loop::Timer> pending;
  int64_t last = 0;

  // Returns the key of the new entry. Counting starts at 1, which leaves 0 free to mean "no limit"
  // in Emit.
  int64_t Begin(double seconds, SocketCallback acknowledged) {
    int64_t id = ++last;
    pending[id] = TheLoop().After(seconds, [=, run = &::Run::Current()] {
      run->Guard("a request without an answer", nullptr, [&] {
        Of<Limits>().pending.erase(id);
        // Zero seconds means that the request never left, so the server can't have acted on it and
        // the profile isn't in doubt.
        if (seconds > 0) Of<ProfileChanges>().onDoubt(0);
        acknowledged("{\"status\":\"0\"}");
      });
    });
    return id;
  }
};

std::string Decipher(const Json& data) {
  // A missing payload gives empty text, which callers take as "no data". JSON that isn't text is
  // deciphered from its dumped form.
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

void SocketController::Emit(ESocketCallType event, const std::string& data, SocketCallback acknowledged,
                            double limit) {
  auto handler = CSocketHandler::Instance();
  auto socket = handler ? handler->socketObj : nullptr;
  bool isConnected = socket && socket->IsConnected();
  // Without a connection the limit becomes 0, so the failure comes from the loop's timer and not
  // from inside this call.
  int64_t limited = limit > 0 ? Of<Limits>().Begin(isConnected ? limit : 0, acknowledged) : 0;
  if (!isConnected) return;
  Log::Info("Socket Controller : Emit Call : {} = {}", NameOf(event), int(event));
  Json arguments = Json::MakeArray();
  if (!data.empty()) arguments.Add(CBestHttpNetworkManager::Instance()->Cipher().Envelope(data));
  socket->Emit(std::to_string(int(event)), arguments,
               [=, run = &::Run::Current(), sent = TheLoop().Now()](const Json& reply) {
                 run->Guard("an acknowledgement", nullptr, [&] {
                   // An entry that is already gone means that the timer has answered or
                   // DropReplies has cleared it, so this reply must not call back a second time.
                   if (limited && !Of<Limits>().pending.erase(limited)) return;
                   std::string data = Decipher(reply[0]["data"]);
                   // A damaged answer is none, as with requests, and so is that of a server in trouble.
                   int64_t status = reply[0]["status"].Int();
                   // For example, status 200 with data that doesn't parse is passed on as status
                   // 0, and the profile is reported as doubtful because the server may have acted.
                   if (status == kTrouble || (!data.empty() && !Json::Parse(data))) {
                     status = 0;
                     Of<ProfileChanges>().onDoubt(0);
                   }
                   std::string result =
                       "{\"status\":\"" + std::to_string(status) + "\",\"data\":" + AsJsonValue(data) + "}";
                   if (auto socket = CSocketHandler::Instance())
                     socket->UpdateLastPingTime(int((TheLoop().Now() - sent) * 1000), NameOf(event));
                   acknowledged(result);
                 });
               });
}

void SocketController::DropReplies() {
  Of<Limits>().pending.clear();
}
