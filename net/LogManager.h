#pragma once

#include <string>
#include <vector>

#include "engine/core/Singleton.h"
#include "net/RestAPI.h"

enum class LogUploadType { ERROR_MSG, LATENCY };

// Something that went wrong with the connection.
struct ConnectionLog {
  std::string logTime;  // ISO 8601, in UTC
  std::string UserId;
  LogUploadType LogType = LogUploadType::ERROR_MSG;
  std::string error;
  int Latency = 0;  // milliseconds
  RECORD(logTime, UserId, LogType, error, Latency)
};

// Body of POST "/admin/upload_logs".
struct LogData {
  std::vector<ConnectionLog> data;
  RECORD(data)
};

// Tells the server of slow answers, errors and drops. What happens while it can't be reached goes into a file
// that is sent after a later login.
class LogManager : public WholeRun<LogManager> {
 public:
  // From here on, since now it is known who plays; once in a run.
  void StartWritingLogs();

 private:
  void OnInstance() override;
  void OnStart() override;
  void SendHighPingLog(int milliseconds);
  void SendErrorLog(int latency, std::string error);
  void Report(LogUploadType type, int latency, const std::string& error);
  void Keep(const ConnectionLog& log);
  Routine UploadFiles();

  std::string _logFileDirectory, _logFilePath;
  std::string lines;                   // of the file
  std::vector<ConnectionLog> waiting;  // until there is a file
};
