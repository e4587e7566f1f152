#include "base/Text.h"
#include "server/GameServer.h"
#include "server/PlayerNotices.h"
#include "social/ReportedPlayerData.h"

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
              {"POST", NetworkConstant::reportPlayer, Keep("report of a player")},
              {"GET", NetworkConstant::report_popup, Reports},
              {"POST", NetworkConstant::SOCKET_HISTORY, Keep("connections"), Asker::Blocked},
              {"POST", NetworkConstant::LOG_DETAIL, Keep("log"), Asker::Blocked},
          },
          {},
          {}};
}
