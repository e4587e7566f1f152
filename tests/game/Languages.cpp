/*
 * Checks the texts of the game in its languages, from the table of terms up to whole screens. The
 * Languages fixture writes two small tables into a folder of its own and runs a
 * LocalizationManager on a bare stage, so terms, fallbacks and the change of language can be
 * checked exactly. The other tests start a whole game with a Driver. They compare pictures of a
 * turned screen with a fresh one, walk through the choice of a language, and try the words in each
 * language for whether they are there and fit.
 */
#include <gtest/gtest.h>

#include "app/LocalizationManager.h"
#include "app/NumberText.h"
#include "app/ScreenFlow.h"
#include "base/Files.h"
#include "base/Random.h"
#include "engine/Device.h"
#include "engine/core/Stage.h"
#include "engine/template/Templates.h"
#include "engine/ui/Text.h"
#include "menu/PopupOrderManager.h"
#include "net/PlayerProfile.h"
#include "tests/TestFolder.h"
#include "tests/driver/NewPlayer.h"

namespace {

class Languages : public testing::Test {
 protected:
  Languages() {
    Of<ResourceHandler>().folder = folder;
    Of<Device>().SetDataFolder(folder);
    // The English table holds the odd cases: key 1 stands there twice, key 2 has a backslash and
    // an n that shall become a real line break, and keys 3 and 4 have single braces beside the
    // {0}. The Arabic one lacks keys 2 and 4, so leftovers of English would show.
    Files::Write(folder + "/LocalizationData_EN.json", R"({"localisationData": [
        {"Key": "1", "Value": "Hello {0}"}, {"Key": "1", "Value": "never"}, {"Key": "2", "Value": "one\\ntwo"},
        {"Key": "3", "Value": "{0} of { 5"}, {"Key": "4", "Value": "{0} }"}]})");
    Files::Write(
        folder + "/LocalizationData_AR.json",
        R"({"localisationData": [{"Key": "1", "Value": "مرحبا {0}"}, {"Key": "3", "Value": "{0} { 5"}]})");
    manager = &SceneObject::Make(Of<Stage>().Scene(), "languages")->Add<LocalizationManager>();
  }
  void Frames(int count) {
    // Each frame is a thirtieth of a second, so three of them make a tenth.
    for (int i = 0; i < count; ++i) Of<Stage>().Frame(1 / 30.);
  }

  // The members are built in this order: entry needs run, and the constructor's body uses the
  // folder and the objects behind Of after all three.
  TestFolder folder;
  ::Run run;
  ::Run::Entry entry{run};
  Ref<LocalizationManager> manager;
};

class Listener : public Component {
 public:
  void Hear() { ++heard; }
  // Counts the calls, so that a change announced twice can be told from one announced once.
  int heard = 0;
};

TEST_F(Languages, TermsComeFromTheTableOfTheLanguage) {
  EXPECT_EQ(manager->GetTerm("1"), "");
  manager->SetLanguage(LanguageType::EN);
  EXPECT_EQ(manager->GetTerm("1"), "Hello {0}") << "the first of a key counts";
  EXPECT_EQ(manager->GetTerm("2"), "one\ntwo");
  // The table has a single brace before the 5 and it comes back doubled. The closing brace of key
  // 4 and the Arabic text of key 3 are expected just as they are written.
  EXPECT_EQ(manager->GetTerm("3"), "{0} of {{ 5");
  EXPECT_EQ(manager->GetTerm("4"), "{0} }");
  EXPECT_EQ(manager->GetTerm("nowhere"), "");
  manager->SetLanguage(LanguageType::AR);
  EXPECT_EQ(manager->GetTerm("3"), "{0} { 5");
  EXPECT_EQ(manager->GetTerm("2"), "") << "nothing of the language before stays";
}

TEST_F(Languages, AChangeReachesTextsWithTheirValuesAndListenersOnce) {
  manager->SetLanguage(LanguageType::EN);
  SceneObject& screen = *SceneObject::Make(Of<Stage>().Scene(), "screen");
  auto& text = SceneObject::Make(screen, "text")->Add<Text>();
  auto& listener = screen.Add<Listener>();
  // The listener is added after English was set, so the change to Arabic is the first that it can
  // hear.
  manager->onLanguageChange += Handler(&listener, &Listener::Hear);
  text.SetTerm("1", {"Ada"});
  EXPECT_EQ(text.Shown(), "Hello Ada");

  manager->SetLanguage(LanguageType::AR);
  EXPECT_EQ(text.Shown(), "مرحبا Ada");
  EXPECT_TRUE(Of<Templates>().IsRightToLeft());
  manager->SetLanguage(LanguageType::AR);
  // Choosing Arabic a second time is no change. The frames give a late announcement time to arrive
  // before the calls are counted.
  Frames(3);
  EXPECT_EQ(listener.heard, 1);

  // A text that is set directly gives up its term and its values, so the next change of language
  // has to leave it alone.
  text.Set("a name");
  manager->SetLanguage(LanguageType::EN);
  EXPECT_EQ(text.Shown(), "a name") << "only texts with an id follow the language";
  EXPECT_EQ(LanguageProperties::LangugeCode(), 0);
}

TEST_F(Languages, ALanguageWithoutTextsIsRefused) {
  manager->SetLanguage(LanguageType::EN);
  // The folder has no table for this language. The change has to be refused as a whole, with the
  // language and the terms both staying English.
  manager->SetLanguage(LanguageType::HI);
  EXPECT_EQ(manager->CurrentLanguage(), LanguageType::EN);
  EXPECT_EQ(manager->GetTerm("2"), "one\ntwo");
  EXPECT_EQ(LocalizationDataHandler::GetFileName(LanguageType(1000)), "Default");
}

TEST(LanguageChange, TurnsWhatStandsIntoWhatANewScreenWouldBe) {
  // Builds a screen in the first language, turns the game to Arabic and returns the bytes of a
  // picture of it. If the first is Arabic already, nothing has to turn, and that picture is the
  // measure for the other.
  auto picture = [](LanguageType first) {
    Driver game({.open = "Night"});
    auto speak = [&](LanguageType to) {
      game.In([&] {
        // The tables are looked for in the game's own data folder from here on, so that the copy
        // written next is the one that is read.
        Of<ResourceHandler>().folder = game.Data();
        // The same words for both, so that only what stands is turned.
        Files::Write(game.Data() + "/LocalizationData_" + NameOf(to) + ".json",
                     *Files::Read(Engine::Folder() + "/texts/LocalizationData_EN.json"));
        LocalizationManager::Instance()->SetLanguage(to);
        EXPECT_EQ(Of<Templates>().IsRightToLeft(), to == LanguageType::AR);
      });
    };
    speak(first);
    game.In([] {
      Of<Random>().Seed(1);  // its stars drift
      Of<Templates>().Copy("Gallery", Of<Stage>().Scene());
    });
    game.Play(0.5);
    speak(LanguageType::AR);
    game.Play(0.5);
    std::string file = game.Data() + "/turned.png";
    game.Shot(file, 270);
    return Files::Read(file);
  };
  // Both pictures have to be the same byte for byte. With EXPECT_TRUE a failure doesn't print
  // them, as EXPECT_EQ would.
  EXPECT_TRUE(picture(LanguageType::EN) == picture(LanguageType::AR));
}

TEST(LanguageChoice, TheFirstStartAsksAndTheChoiceStays) {
  Driver game;
  EXPECT_TRUE(game.Until([&] { return game.Shows("LanguageSelectionPopupNew(Clone)"); }));
  EXPECT_FALSE(game.Shows("closeBtn")) << "the first time it can't be passed by";
  EXPECT_FALSE(game.Shows("PortuguêsBrasil"));
  // Going back may not close the popup either, as long as no language has been chosen.
  game.Back();
  game.Play(1);
  EXPECT_TRUE(game.Shows("LanguageSelectionPopupNew(Clone)"));
  game.Tap("Deutsch");
  EXPECT_TRUE(game.Shows("FTUEHand"));
  game.Tap("confirmBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("LanguageSelectionPopupNew(Clone)"); }));
  EXPECT_EQ(game.In([] { return LanguageProperties::LangugeCode(); }), int(LanguageType::DE));

  game.In([] { ScreenFlow::Instance()->ShowPopup(EPopup::CHANGE_LANGUAGE_POPUP); });
  // The popup can be closed this time. A language that was tapped but not confirmed must not be
  // kept, so the stored one is still German.
  game.Tap("Melayu");
  game.Tap("closeBtn");
  EXPECT_EQ(game.In([] { return Of<Device>().Protected().GetInt("SelectedLanguageIndex"); }),
            int(LanguageType::DE));
}

TEST(LanguageChoice, TheMenuAsksWhoeverSignedInWithoutHavingChosen) {
  Driver game;
  PassTheStory(game);
  game.Until([&] { return game.Shows("MainMenuScreen"); });
  game.In([] {
    // The player is made to look like one who signed in with an account but never chose a
    // language. The list of popups is then filled and run by hand, as the menu has already been
    // reached.
    Of<Device>().Protected().Set("LanguageSelected", false);
    ThePlayer().LoginType = ELoginType::GOOGLE;
    PopupOrderManager::Instance()->AddPopupsToList();
    PopupOrderManager::Instance()->ExecutePopupList();
  });
  game.Tap("Deutsch");
  game.Tap("confirmBtn");
  EXPECT_TRUE(game.Until([&] { return !game.Shows("LanguageSelectionPopupNew(Clone)"); }));
  // Head gives nothing once the list is empty, so closing the popup also has to take it off the
  // list.
  EXPECT_TRUE(game.Until([] { return !PopupOrderManager::Instance()->Head(); })) << "it was the only one";
}

TEST(Texts, NumbersAreWrittenAsTheLanguageDoes) {
  Driver game({.open = "Gallery"});
  auto written = [&](LanguageType language) {
    return game.In([&] {
      LocalizationManager::Instance()->SetLanguage(language);
      return NumberText(-1234567);
    });
  };
  EXPECT_EQ(written(LanguageType::EN), "-1,234,567");
  EXPECT_EQ(written(LanguageType::DE), "-1.234.567");
  // French groups its digits with no-break spaces, so a number isn't torn apart at the end of a
  // line.
  EXPECT_EQ(written(LanguageType::FR), "-1\u00A0234\u00A0567");
}

// French has a space before them.
TEST(Texts, NoLineBeginsWithAMark) {
  Driver game({.open = "Gallery"});
  game.In([] {
    LocalizationManager::Instance()->SetLanguage(LanguageType::FR);
    // The space before the exclamation mark has to be a no-break one. With a plain space the mark
    // could slip to the start of the next line.
    EXPECT_EQ(LocalizationManager::Instance()->GetTerm("news.hello"),
              "Ta ville a grandi\u00A0! Viens la voir.");
  });
}

// Every text of every screen has its words in every language, and they fit.
TEST(Texts, FitTheirBoxesInEveryLanguage) {
  Driver game({.open = "Gallery"});
  for (LanguageType language : AllOf<LanguageType>())
    game.In([&] {
      LocalizationManager::Instance()->SetLanguage(language);
      for (auto& name : Of<Templates>().Names()) {
        SceneObject* made = Of<Templates>().Copy(name, Of<Stage>().Scene());
        // Copy can give nothing for a name, and there is nothing to check then.
        if (!made) continue;
        // The boxes need their sizes before Fits can compare the words with them.
        Of<Layouts>().Arrange();
        for (auto& text : made->AllBelow<Text>()) {
          // Texts without a term get their words from code, so no table has to know them.
          if (text->Term().empty()) continue;
          EXPECT_NE(LocalizationManager::Instance()->GetTerm(text->Term()), "")
              << text->Term() << " has no words in " << NameOf(language);
          // Words are demanded of hidden texts too, but only the active ones are measured.
          if (text->IsActive()) {
            EXPECT_TRUE(text->Fits()) << name << ": " << text->Shown();
          }
        }
        // Each copy goes at once, so the screens don't pile up on the stage over all names and
        // languages.
        made->DestroyNow();
      }
    });
}

}  // namespace
