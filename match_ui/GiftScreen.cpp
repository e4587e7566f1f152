/*
 * Builds one entry for each configured gift when it is created, and on each opening points them
 * all at the chosen receiver. SendAll passes the state of the toggle to the entries and has them
 * price themselves anew. It also runs when the purse changes, so that the red of unaffordable
 * prices stays right.
 */
#include "match_ui/GiftScreen.h"

#include <algorithm>

#include "app/GameConfig.h"
#include "app/PlayerNameUtils.h"
#include "app/PlayerPictures.h"
#include "app/ScreenFlow.h"
#include "engine/template/Templates.h"
#include "items/ItemEffect.h"
#include "match/BoardController.h"

COMPONENT(GiftScreen);

void GiftScreen::OnCreate() {
  btnClose->onClick += Handler(this, &GiftScreen::OnClickClose);
  btnSendAll->onChange += Handler(this, &GiftScreen::SendAll);
  // The bet may be settled when the table is gone already.
  Of<Purse>().onChange += {this, [this] {
                             if (BoardController::Instance()) SendAll(btnSendAll->IsOn());
                           }};
  // Kept before OnEnable ever shrinks the panel.
  size = panel->Size();
  for (size_t i = 0; i < TheConfig().gift.size(); ++i) {
    auto gift = Of<Templates>().Copy<GiftPrefab>(item, *list);
    gift->Init(int(i));
    gift->onClose += Handler(this, &GiftScreen::OnClickClose);
    giftList.push_back(gift);
  }
}

void GiftScreen::OnEnable() {
  auto table = BoardController::Instance();
  // Without a table or players there is no receiver to look up.
  if (!table || table->board.player.empty()) return;
  const PlayerJoinedData& receiver = table->board.player[size_t(table->giftReceiverPlayer)].data;
  for (auto& gift : giftList) gift->receiverId = receiver._userId;
  title->SetTerm("chat.gift-for", {PlayerNameUtils::InGameName(receiver.name)});
  GetProfileImageByPImg(receiver.pImg, *receiverPic);
  ShowFrame(*receiverFrame, receiver.Equipped().frameId);
  bool hasOthers = table->board.position.seatCount > 2;
  sendAllRow->SetShown(hasOthers);
  // Reckoned from the full size, so repeated openings don't shrink it further: a height of 600
  // with a row of 80 gives 520 each time at a table for two.
  panel->SetSize(size - Vec2{0, hasOthers ? 0 : sendAllRow->Size().y});
  // Set silently, then applied by hand: this resets the entries even where the toggle was off
  // already.
  btnSendAll->SetOnSilently(false);
  SendAll(false);
}

void GiftScreen::SendAll(bool on) {
  for (auto& gift : giftList) {
    gift->sendAll = on;
    gift->ShowPrice(on ? checkPlayersToGift() : 1);
  }
}

// Everybody at the table who hasn't left, but the giver.
int GiftScreen::checkPlayersToGift() {
  auto& board = TheBoard();
  auto isHere = [&](auto& player) { return board.SeatOf(player).status != EPlayerState::LEFT; };
  // The giver is counted among those present, so four players of whom one has left give 2.
  return int(std::ranges::count_if(board.player, isHere)) - 1;
}

void GiftScreen::OnClickClose() {
  auto flow = ScreenFlow::Instance();
  // Both the button and a sent gift lead here, and another screen on top must not be closed
  // instead.
  if (flow->IsOn(EGameScreens::GIFT)) flow->ShowPrevScreen();
}
