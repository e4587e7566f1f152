/*
 * Connects the routes for chests with the class that does the work. The handlers made by `Does`
 * and `Tells` build a `Chests` for the calling player, run one of its methods and turn the answer
 * into JSON, so nothing is kept here between calls. The tutorial state goes straight into the
 * player's profile instead. The two debug routes pass through `OwnChests` first, which ties them
 * to the calling account.
 */
#include "base/Milliseconds.h"
#include "server/Chests.h"
#include "server/GameServer.h"

// What the game asks about chests (server/Chests.h), and what developers do with them.

namespace {

using namespace GACHA;

// Text that doesn't start with a number counts as 0 and isn't refused.
int Number(const std::string& text) {
  return std::atoi(text.c_str());
}

// The method's own parameter decides what the body is read as, so a route names just the method.
template <class Answer, IsRecord Body>
CallHandler Does(Answer (Chests::*operation)(const Body&)) {
  return [operation](Call& call) {
    return ToTree((Chests(call.server, call.player).*operation)(call.Body<Body>()));
  };
}
template <class Answer>
CallHandler Tells(Answer (Chests::*question)() const) {
  return [question](Call& call) { return ToTree((Chests(call.server, call.player).*question)()); };
}

Json SetTutorial(Call& call) {
  auto state = call.Body<GachaFtueState>().gachaFTUECompletionState;
  if (state != "true" && state != "false") throw Refusal("there is no such state");
  call.player.profile.gachaFTUECompletionState = state;
  call.server.players.Save(call.player);
  return Json::MakeObject();
}

// --- Developers ---

Chests OwnChests(Call& call, const std::string& user) {
  // Must come first: without a player the id is empty, and a wish that names no user would match
  // it below.
  if (call.player.id.empty()) throw Refusal("authentication_failed", 401);
  if (user != call.player.id) throw Refusal("only the own chests");
  return {call.server, call.player};
}

Json Assign(Call& call) {
  auto wish = call.Body<ChestForDebug>();
  auto& lobbies = call.server.configuration.Values().classicLobbies->PUBLIC;
  auto lobby = lobbies.GetClassicLobbyDataByID(Number(wish.lobbyId));
  // An unknown lobby falls back to the first classic one.
  int type = OwnChests(call, wish.userId).Win(lobby ? *lobby : lobbies.CLASSIC->front(), Number(wish.rank));
  if (type < 0) throw Refusal("there is no free slot");
  return Json::MakeObject();
}

Json Hurry(Call& call) {
  auto wish = call.Body<TimeForDebug>();
  // Whatever is neither "h" nor "m" counts as seconds: "5" with "m" makes five minutes.
  int64_t unit = wish.unit == "h"   ? Milliseconds::kHour
                 : wish.unit == "m" ? Milliseconds::kMinute
                                    : Milliseconds::kSecond;
  return ToTree(OwnChests(call, wish.userId).Hurry(wish.chestId, Number(wish.amount) * unit));
}

}  // namespace

Feature ChestFeature(GameServer&) {
  return {{
              {"GET", NetworkConstant::FetchSlotData, Tells(&Chests::Slots)},
              {"POST", NetworkConstant::UnlockChest, Does(&Chests::Start)},
              {"POST", NetworkConstant::ReduceTimeByWatchingAd, Does(&Chests::WatchVideo)},
              {"POST", NetworkConstant::PurchaseSlot, Does(&Chests::RentSlot)},
              {"POST", NetworkConstant::OpenChest, Does(&Chests::Open)},
              {"POST", NetworkConstant::OpenOneMoreChestFromLobby, Does(&Chests::OpenOneMore)},
              {"POST", NetworkConstant::GachaMysteryCard, Does(&Chests::RevealMystery)},
              {"GET", NetworkConstant::StoreChestsConfig, Tells(&Chests::OnSale)},
              {"POST", NetworkConstant::PurchaseChest, Does(&Chests::Buy)},
              {"POST", NetworkConstant::UpdateGachaFTUECompletionState, SetTutorial},
              {"POST", NetworkConstant::AssignChestForDebug, Assign, Asker::Developer},
              {"POST", NetworkConstant::ReduceTimeForDebug, Hurry, Asker::Developer},
          },
          {},
          {}};
}
