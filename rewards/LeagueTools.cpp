/*
 * Wires two buttons to the LeagueManager and writes the player's group, rank and score whenever
 * the manager reports a change.
 */
#include <fmt/format.h>

#include "app/OfPlayer.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "rewards/LeagueManager.h"

// Among the developers' tools: a place in the leagues without a match.
class LeagueTools : public Component {
 public:
  TEMPLATE_FIELDS(standing, btnScore, btnAssign)

 private:
  void OnStart() override {
    LeagueManager::Instance()->onChange += Handler(this, &LeagueTools::Show);
    btnScore->onClick += {this, [] { LeagueManager::Instance()->UpdateLeagueScore_100(); }};
    btnAssign->onClick += {this, [] { LeagueManager::Instance()->AssignMe(); }};
  }
  // Called only through onChange, so the text stays as it is until the first change arrives. The
  // check for an empty list guards data[0] and leaves the last text standing.
  void Show() {
    auto& own = OfPlayer<PlayersLeague>().Pdata.data;
    if (!own.data.empty())
      standing->Set(fmt::format("{}, rank {} with {} points", own.currentLeaguegroup, own.data[0].rank,
                                own.data[0].score));
  }

  Ref<::Text> standing;
  Ref<Button> btnScore, btnAssign;
};
COMPONENT(LeagueTools);
