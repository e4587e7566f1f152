#include "lobby/PreviousGameSummery.h"

#include "app/OfPlayer.h"
#include "app/ScreenLinker.h"
#include "engine/Device.h"
#include "engine/template/Templates.h"
#include "match/LastMatch.h"
#include "match/setup/ServerMatch.h"
#include "menu/PopupOrderManager.h"
#include "menu/RunningMatch.h"

COMPONENT(PreviousGameSummery);

static const InPopupOrder previous{
    {.kind = POPUPORDER::PreviousGameInfo,
     .popup = EPopup::PREVIOUSGAMEINFO,
     .isDue = [](const PopupData&) { return OfPlayer<RunningMatch>().isLastGame; },
     .room = PopupKind::Room::Always}};

void PreviousGameSummery::OnCreate() {
  OkBtn->onClick += Handler(Get<PopupLinker>(), &PopupLinker::PopupClose);
  auto seat = OwnSeat(OfPlayer<RunningMatch>().roomTableId.data.players);
  PlayerJoinedData own = seat ? *seat : PlayerJoinedData();
  bool hasWon = own.status == EPlayerState::WON;
  auto place = LastGamestatus(own.winIndex);
  bool isSecond = place == LastGamestatus::SECOND && hasWon,
       isThird = place == LastGamestatus::THIRD && hasWon;
  bool isFirst = place == LastGamestatus::FIRST;
  YouwonPanel->SetShown(isFirst);
  Rank2ndPanel->SetShown(isSecond);
  Rank3rdPanel->SetShown(isThird);
  YouLossPanel->SetShown(!isFirst && !isSecond && !isThird);
  prizes->SetShown(own.wonBricks > 0 || own.wonEnergies > 0);
  BricksWon->Set(std::to_string(own.wonBricks));
  energyIcon->SetShown(own.wonEnergies > 0);
  Text_Energy->Object().SetShown(own.wonEnergies > 0);
  Text_Energy->Set(std::to_string(own.wonEnergies));
  Of<Device>().Protected().Set("PlayerSeenResult", true);
}
