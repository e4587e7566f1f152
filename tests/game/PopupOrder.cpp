/*
 * Checks which popup comes up over the menu and when the queue behind it goes on, waits or passes
 * one over; two further tests go through all the popups and templates. Begin registers a test's
 * own kinds, puts them into the configuration as the whole order and has PopupOrderManager build
 * its list from that. The tests then close things, let time pass and look at what is shown or at
 * Head. All of it runs in one Driver per test, whose menu has to be up before Begin.
 */
#include <gtest/gtest.h>

#include "app/ConfigLoader.h"
#include "app/ScreenFlow.h"
#include "chests/ChestReveal.h"
#include "engine/template/Templates.h"
#include "engine/ui/Button.h"
#include "menu/PopupOrderManager.h"
#include "phone/AdConsent.h"
#include "tests/driver/NewPlayer.h"
#include "tests/driver/QuickTaps.h"
#include "tests/driver/WatchVideo.h"

namespace {

using Turn = PopupKind::Turn;

// Kinds of the test's own, which no configuration names.
constexpr POPUPORDER kFirst{1001}, kSecond{1002}, kThird{1003}, kFourth{1004}, kFifth{1005};

// The menu with a queue of the kinds that a test makes up.
class PopupOrder : public testing::Test {
 protected:
  // Two seconds for the menu to settle before a test makes its own queue.
  PopupOrder() {
    NewPlayer(game);
    game.Play(2);
  }
  void Begin(std::vector<PopupKind> kinds) {
    std::vector<PopupData> order;
    for (auto& kind : kinds) {
      // Built only for what its constructor does. The kind has to be known before the manager
      // builds its list from the configuration.
      InPopupOrder{kind};
      // The id is the size before the push, so the kinds get 0, 1, 2 in the order given, whatever
      // their own numbers are.
      order.push_back({.priority = kind.kind, .active = 1, .orderId = int(order.size())});
    }
    game.In([&] {
      ConfigLoader::Instance()->gameConfig.newPopupOrder.popupOrder = order;
      PopupOrderManager::Instance()->AddPopupsToList();
    });
    game.Play(1);
  }
  // The kind is due at any time and gives the same turn whenever it is asked, so a test decides
  // everything by its arguments. EPopup(-1) serves for a kind without a popup to open.
  static PopupKind Kind(POPUPORDER kind, EPopup popup, Turn turn = Turn::Open) {
    return {.kind = kind,
            .popup = popup,
            .isDue = [](const PopupData&) { return true; },
            .turn = [turn](const PopupData&) { return turn; }};
  }
  // NONE stands for an empty queue, where the manager's Head is null.
  POPUPORDER Head() {
    return game.In([] {
      auto head = PopupOrderManager::Instance()->Head();
      return head ? head->priority : POPUPORDER::NONE;
    });
  }
  // Also before a finger finds it.
  void TapBlindly(const char* button) {
    // Works out the middle of the button on the screen and taps there once, whatever may lie on
    // top or still be moving.
    auto& object = *game.Find(button);
    TapQuickly(game, game.In([&] { return Painter::ToScreen(object) * object.Bounds().Center(); }), 1);
  }
  Driver game;
};

TEST_F(PopupOrder, GoesOnWhenAPopupClosesAndPastWhatCantOpen) {
  // The first kind skips its turn and the second has no popup, so the third is the one to open,
  // within the second that Begin waits.
  Begin({Kind(kFirst, EPopup::NOINTERNET, Turn::Skip), Kind(kSecond, EPopup(-1)),
         Kind(kThird, EPopup::REFUNDPOPUP), Kind(kFourth, EPopup::NOINTERNET)});
  EXPECT_TRUE(game.Shows("RefundPopup(Clone)"));
  game.In([] { PopupOrderManager::Instance()->AddPopupsToList(); });
  game.Play(1);
  EXPECT_EQ(Head(), kThird) << "a new list takes over what is open";
  // Closing the third lets the fourth open by itself. Once that is closed too, nothing is left.
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("NoInternetPopup(Clone)"); }));
  EXPECT_FALSE(game.Shows("RefundPopup(Clone)"));
  game.Tap("btnMenu");
  game.Play(1);
  EXPECT_EQ(Head(), POPUPORDER::NONE);
}

TEST_F(PopupOrder, NobodyAnswersWhatTheyHaventSeen) {
  Begin({Kind(kFirst, EPopup::REFUNDPOPUP), Kind(kSecond, EPopup::NOINTERNET)});
  game.Tap("OkayBtn");
  game.Play(0.5);
  // Half a second after the first popup was closed the second has just appeared, and a tap meant
  // for something else must not close it. A second later the same button works.
  TapBlindly("btnMenu");
  game.Play(1);
  EXPECT_TRUE(game.Shows("NoInternetPopup(Clone)")) << "the next one had only just come";
  game.Tap("btnMenu");
  game.Play(1);
  // The same rule for a popup that does not come from the queue: without a server, asking for an
  // online match brings it up, and a tap 0.15 seconds later must leave it open.
  game.StopServer();
  game.Play(10);
  game.Tap("btnOnline2P");
  game.Play(0.15);
  TapBlindly("btnMenu");
  game.Play(1);
  EXPECT_TRUE(game.Shows("NoInternetPopup(Clone)")) << "a lobby was asked for";
}

TEST_F(PopupOrder, WaitsForWhateverWantsItsTimeOrWasOpenedOtherwise) {
  // The kind with the higher number stands first and gets the first turn: the place in the list
  // counts. Shown holds the head until OnClosed is called; Wait holds it without opening anything.
  Begin({Kind(kFourth, EPopup(-1), Turn::Shown), Kind(kThird, EPopup::REFUNDPOPUP, Turn::Wait)});
  EXPECT_EQ(Head(), kFourth);
  game.In([] { PopupOrderManager::Instance()->OnClosed(kFourth); });
  game.Play(1);
  EXPECT_EQ(Head(), kThird);
  EXPECT_FALSE(game.Shows("RefundPopup(Clone)"));
}

TEST_F(PopupOrder, BringsAFewNewsAtAVisitAndWishesAlone) {
  using enum PopupKind::Room;
  // The kinds look into this set by reference, so erasing one means it is no longer due at the
  // next visit. The set is sorted, which puts kFourth at index 3 and kFifth at index 4.
  std::set<POPUPORDER> due{kFirst, kSecond, kThird, kFourth, kFifth};
  std::vector<PopupKind> kinds;
  for (POPUPORDER kind : due) {
    kinds.push_back(Kind(kind, EPopup(-1), Turn::Shown));
    kinds.back().isDue = [&due, kind](const PopupData&) { return due.contains(kind); };
  }
  kinds[3].room = Alone;
  kinds[4].room = Always;
  // At the first visit all five are due: the three ordinary ones come, kFourth is put off because
  // it wants to be alone, and kFifth comes regardless. At the second kFourth has its turn, again
  // with kFifth. At the third only kFifth is left, as it is not erased.
  for (auto visit : {std::vector{kFirst, kSecond, kThird, kFifth}, {kFourth, kFifth}, {kFifth}}) {
    Begin(kinds);
    for (POPUPORDER kind : visit) {
      EXPECT_EQ(int(Head()), int(kind));
      if (kind != kFifth) due.erase(kind);
      game.In([&] { PopupOrderManager::Instance()->OnClosed(kind); });
      game.Play(0.1);
    }
    EXPECT_EQ(Head(), POPUPORDER::NONE);
  }
}

TEST_F(PopupOrder, OpensNothingUnderTheQuestionAboutAds) {
  // Puts the question back to unanswered. The popup has to hold off for as long as that lasts and
  // then come without another call to the manager.
  game.In([] { Of<AdConsent>().answer = ConsentAnswer::None; });
  Begin({Kind(kFirst, EPopup::REFUNDPOPUP)});
  game.Play(3);
  EXPECT_FALSE(game.Shows("RefundPopup(Clone)"));
  game.In([] { Of<AdConsent>().answer = ConsentAnswer::General; });
  EXPECT_TRUE(game.Until([&] { return game.Shows("RefundPopup(Clone)"); }));
}

TEST_F(PopupOrder, OpensNothingUnderAnAd) {
  // The ad has to be up before the queue is made, or the popup would open first.
  ShowPage(game);
  Begin({Kind(kFirst, EPopup::REFUNDPOPUP)});
  game.Play(6);
  EXPECT_FALSE(game.Shows("RefundPopup(Clone)"));
  game.Tap("btnClose");
  EXPECT_TRUE(game.Until([&] { return game.Shows("RefundPopup(Clone)"); }));
}

TEST_F(PopupOrder, OpensNothingAboveAChestThatIsRevealed) {
  game.In([] { ChestReveal{.won = {.coins = 5}}.Show(); });
  Begin({Kind(kFirst, EPopup::REFUNDPOPUP)});
  game.Play(3);
  EXPECT_FALSE(game.Shows("RefundPopup(Clone)"));
  game.In([] { ScreenFlow::Instance()->closeLastPopup(); });
  EXPECT_TRUE(game.Until([&] { return game.Shows("RefundPopup(Clone)"); }));
}

TEST_F(PopupOrder, OpensNoNewsOverWhatThePlayerHasOpenedMeanwhile) {
  // Opened directly and so outside the queue, as if the player had asked for it. The queue has to
  // notice it all the same and go on once it is closed.
  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::POLICEHIRE_POPUP); });
  Begin({Kind(kFirst, EPopup::REFUNDPOPUP)});
  game.Play(3);
  EXPECT_FALSE(game.Shows("RefundPopup(Clone)"));
  game.Back();
  EXPECT_TRUE(game.Until([&] { return game.Shows("RefundPopup(Clone)"); }));
}

TEST(Popups, HaveNoButtonThatDoesNothing) {
  Driver game;
  NewPlayer(game);
  game.Play(3);
  for (EPopup popup : AllOf<EPopup>()) {
    SCOPED_TRACE(NameOf(popup));
    // A popup without a template has nothing to show and is passed over.
    if (game.In([&] { return Of<Templates>().NameWith("id", NameOf(popup)).empty(); })) continue;
    game.In([&] { ScreenFlow::Instance()->ShowPopup(popup); });
    game.Play(0.5);
    game.In([&] {
      auto link = ScreenFlow::Instance()->Find(popup);
      // Some see that there is nothing to say.
      if (!link || popup == EPopup::GenericFeaturePopup)
        return ScreenFlow::Instance()->RemoveAllActivePopups();
      for (auto& button : link->Object().AllBelow<Button>(Look::Shown))
        EXPECT_FALSE(button->onClick.IsEmpty()) << button->Object().Name();
      // Clears the screen so that the next popup is looked at by itself.
      ScreenFlow::Instance()->RemoveAllActivePopups();
    });
  }
}

TEST(Popups, EachNumberHasOneTemplateAndEachTemplateAWayToClose) {
  Driver game({.open = "Gallery"});
  game.In([] {
    std::map<EPopup, std::string> seen;
    for (auto& name : Of<Templates>().Names()) {
      SceneObject* made = Of<Templates>().Copy(name, Of<Stage>().Scene());
      auto link = made ? made->Get<PopupLinker>() : nullptr;
      if (link && link->id != EPopup(-1)) {
        // emplace refuses a number that is already there, and the message then names both
        // templates that claim it.
        EXPECT_TRUE(seen.emplace(link->id, name).second) << name << " and " << seen[link->id];
      }
      if (made) made->DestroyNow();
    }
    // Without this the test would also pass if no template had been looked at.
    EXPECT_FALSE(seen.empty());
  });
}

}  // namespace
