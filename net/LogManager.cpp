/*
 * Records slow answers, errors and drops of the socket. Report sends each one straight to the
 * server or, when that can't be done, gives it to Keep, which writes it as a line of JSON into
 * this run's file. Until StartWritingLogs has named that file, Keep collects entries in memory.
 * UploadFiles, begun at the start, waits for a token and then sends and removes the files of other
 * runs.
 */
#include "net/LogManager.h"

#include <fmt/format.h>

#include "base/DateTime.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/template/Templates.h"
#include "net/CBestHttpNetworkManager.h"
#include "net/CSocketHandler.h"
#include "net/InternetReachability.h"
#include "net/PlayerProfile.h"

COMPONENT(LogManager);

namespace {

// The server keeps no longer letter; what comes after that tells nothing new.
constexpr size_t kLargestFile = 3'500;

}  // namespace

void LogManager::OnInstance() {
  _logFileDirectory = Of<Device>().DataFolder() + "/logs";
}

void LogManager::OnStart() {
  auto socket = CSocketHandler::Instance();
  socket->SendLatencyHighEvent += Handler(this, &LogManager::SendHighPingLog);
  socket->OnSocketError += Handler(this, &LogManager::SendErrorLog);
  socket->OnSocketDisconnect += Handler(this, &LogManager::SendErrorLog);
  UploadFiles();
}

void LogManager::SendHighPingLog(int milliseconds) {
  Report(LogUploadType::LATENCY, milliseconds, "");
}

void LogManager::SendErrorLog(int latency, std::string error) {
  Report(LogUploadType::ERROR_MSG, latency, error);
}

void LogManager::Report(LogUploadType type, int latency, const std::string& error) {
  ConnectionLog log{ToIso(TheLoop().UtcMilliseconds()), ThePlayer().UserId(), type, error, latency};
  bool canTell = InternetReachability::Instance()->IsReachable() &&
                 !CBestHttpNetworkManager::Instance()->m_AuthToken.empty();
  if (!canTell) return Keep(log);
  RestAPI::Call(NetworkConstant::LOG_DETAIL, "POST", LogData{{log}}, {},
                {this, [this, log](const CRestErrorResponse& reply) {
                   // A failure with status 0 keeps the entry for a later run; with any other
                   // status it is dropped.
                   if (reply.Status == 0) Keep(log);
                 }});
}

void LogManager::StartWritingLogs() {
  if (!_logFilePath.empty()) return;
  DateTime now = DateTime::Local(TheLoop().UtcMilliseconds());
  _logFilePath = fmt::format("{}/{}_{}D_{}H_{}M_LogFile.txt", _logFileDirectory, ThePlayer().UserId(),
                             now.day, now.hour, now.minute);
  // The name goes down to the minute, such as "42_3D_9H_5M_LogFile.txt", so a quick restart can
  // meet its own file. Keep writes the whole text anew each time, and without this reading the
  // earlier lines would be lost.
  lines = Files::Read(_logFilePath).value_or("");
  // The path must be set by now, or Keep would put the entries back into the waiting list.
  for (auto& log : std::exchange(waiting, {})) Keep(log);
}

void LogManager::Keep(const ConnectionLog& log) {
  if (_logFilePath.empty()) return waiting.push_back(log);
  // Checked before the new line is added, so the file may pass the limit by one entry: at 3,500
  // characters one more is taken, at 3,501 none.
  if (lines.size() > kLargestFile) return;
  lines += ToJson(log) + "\n";
  if (!Files::Write(_logFilePath, lines)) Log::Error("cannot write into the file={}", _logFilePath);
}

Routine LogManager::UploadFiles() {
  // The server wants to know from whom they are.
  co_await Until([] { return !CBestHttpNetworkManager::Instance()->m_AuthToken.empty(); });
  for (auto& name : Files::List(_logFileDirectory)) {
    std::string path = _logFileDirectory + "/" + name;
    // This run's file may still grow, and Keep would write its sent lines again after a removal.
    if (path == _logFilePath) continue;
    LogData logs;
    // Lines that can't be read, such as the empty one after the last line break, are left out.
    for (auto& line : Split(Files::Read(path).value_or(""), '\n'))
      if (ConnectionLog log; ReadJson(line, log)) logs.data.push_back(log);
    Log::Info("Uploading FileName = {}", name);
    // The file goes only when the server has taken it; after a failure it stays for the next
    // start.
    RestAPI::Call(NetworkConstant::LOG_DETAIL, "POST", logs,
                  {this, [path](const CRestResponse&) { Files::Remove(path); }}, {});
  }
}
