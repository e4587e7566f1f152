#include "base/Milliseconds.h"
#include "base/Text.h"
#include "server/Friends.h"
#include "server/GameServer.h"
#include "server/PlayerNotices.h"
#include "social/ReportRecords.h"

// What players write to the makers, and what their games report.

namespace {

constexpr int kKeptLetters = 5000, kOfOnePlayer = 10;  // the latter of each kind
constexpr size_t kLongestLetter = 4000;

// Keeps what came, as it came but for the end of what is too long; the oldest go when there are too many.
CallHandler Keep(const char* kind) {
  return [kind](Call& call) {
    auto& database = call.server.database;
    database.Change("INSERT INTO letters(player, at, kind, text) VALUES(?, ?, ?, ?)",
                    {call.player.id, call.server.Now(), kind, CutToUnits(call.body.Dump(), kLongestLetter)});
    database.Change(
        "DELETE FROM letters WHERE id IN "
        "(SELECT id FROM letters WHERE player = ? AND kind = ? ORDER BY id DESC LIMIT -1 OFFSET ?)",
        {call.player.id, kind, kOfOnePlayer});
    database.Change("DELETE FROM letters WHERE id <= (SELECT max(id) FROM letters) - ?", {kKeptLetters});
    return Json();
  };
}

// Each player counts once against another, so that five have to complain until an account is blocked.
Json Report(Call& call) {
  constexpr int kADay = 3;
  auto& server = call.server;
  auto& database = server.database;
  std::string culprit = call.Body<ReportData>().culpritId;
  if (!Friends(server, call.player).HasMet(culprit))
    throw Refusal("only players of the own matches can be reported");
  int64_t today = database
                      .Ask("SELECT count(*) FROM reports WHERE reporter = ? AND at > ?",
                           {call.player.id, server.Now() - Milliseconds::kDay})[0][0]
                      .Int();
  if (today >= kADay) throw Refusal(ReportResponceData::limitReached);
  bool isFirst = database.Change("INSERT OR IGNORE INTO reports VALUES(?, ?, ?)",
                                 {culprit, call.player.id, server.Now()}) > 0;
  if (auto player = server.players.Find(culprit); player && isFirst) Warn(server.players, *player);
  return Keep("report of a player")(call);
}

// Each warning is told once; the block after the last one stays.
Json Reports(Call& call) {
  auto notices = call.server.players.Load<PlayerNotices>(call.player.id, PlayerNotices::kept);
  bool isNew = call.player.profile.reportedStatus != 0;
  if (isNew && notices.warnings < PlayerNotices::mostWarnings) {
    call.player.profile.reportedStatus = 0;
    call.server.players.Save(call.player);
  }
  return ToTree(MyReportedPlayerData{isNew ? notices.warnings : 0, PlayerNotices::mostWarnings});
}

}  // namespace

Feature SupportFeature(GameServer&) {
  return {{
              {"POST", NetworkConstant::rateus, Keep("rating")},
              {"POST", NetworkConstant::submitfeedback, Keep("feedback"), Asker::Blocked},
              {"POST", NetworkConstant::submitfeedbackform, Keep("feedback form")},
              {"POST", NetworkConstant::reportPlayer, Report},
              {"GET", NetworkConstant::report_popup, Reports},
              {"POST", NetworkConstant::SOCKET_HISTORY, Keep("connections"), Asker::Blocked},
              {"POST", NetworkConstant::LOG_DETAIL, Keep("log"), Asker::Blocked},
          },
          {},
          {}};
}
