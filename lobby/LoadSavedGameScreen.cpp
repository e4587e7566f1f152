/*
 * Lists the stored matches, each in a row that can resume or delete it. To delete, a row passes
 * its id to AskToDelete, which keeps it while the question is on screen; a yes then calls Delete,
 * which removes that match and builds the list again. The rows are made anew each time rather than
 * updated.
 */
#include "lobby/LoadSavedGameScreen.h"

#include <ranges>

#include "app/LocalizationManager.h"
#include "app/PlayerNameUtils.h"
#include "app/Scenes.h"
#include "app/ScreenFlow.h"
#include "app/TimeFormator.h"
#include "base/Text.h"
#include "engine/template/Templates.h"
#include "match/SavedMatches.h"

COMPONENT(LoadSavedGameScreen);
COMPONENT(SavedGameDataRow);
COMPONENT(DeleteConformationScript);

namespace {
constexpr size_t kWhole = 9;  // letters of a name that has room
}

void LoadSavedGameScreen::OnInstance() {
  btnNew->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
}

void LoadSavedGameScreen::Show() {
  auto all = SavedMatches::Load().savedGameDatas;
  TxtNoSavedGame->SetShown(all.empty());
  for (auto& row : SaveGameLists->content->Children()) row->DestroyNow();
  for (auto& saved : std::views::reverse(all))
    Of<Templates>().Copy<SavedGameDataRow>("SavedGameDataRow", *SaveGameLists->content)->Show(saved);
}

void LoadSavedGameScreen::AskToDelete(int saveGameId) {
  deleteIndex = saveGameId;
  ScreenFlow::Instance()->ShowScreen(EMenuScreens::DELETESAVEGAMESCREEN);
}

void LoadSavedGameScreen::Delete() {
  // This is the match's saveGameId, not its position in the list, which is shown in reverse.
  SavedMatches::Remove(deleteIndex);
  Show();
}

void SavedGameDataRow::OnCreate() {
  BtnPlay->onClick += {this, [this] {
                         // Locked at once, so that a second tap can't resume the match twice.
                         BtnPlay->SetUsable(false);
                         SavedMatches::Resume(saved);
                       }};
  BtnDelete->onClick += {this, [this] { LoadSavedGameScreen::Instance()->AskToDelete(saved.saveGameId); }};
}

void SavedGameDataRow::Show(const SavedGameData& shown) {
  // A copy, because the list it comes from lives only as long as the screen's Show, and the
  // buttons need the match later.
  saved = shown;
  // A proposed title is a number behind a blank; another one was typed.
  bool isNumber = saved.title.empty() || saved.title.starts_with(' ');
  // The blank in front of a proposed number also parts it from the word: " 3" becomes the word, a
  // blank and 3.
  TxtHeader->Set((isNumber ? LocalizationManager::Instance()->GetTerm("305") : "") + saved.title);
  TxtDate->Set(TimeFormator::Translated(saved.date) + "  " + saved.time);
  for (auto& name : PlayerDetails) name->Object().Hide();
  for (auto& seat : saved.boardData.localPlayers) {
    // Labels go by colour, not by seat; the remainder keeps the index in range.
    auto& name = PlayerDetails[size_t(seat.color) % PlayerDetails.size()];
    // A name of 9 letters stays whole, one of 10 goes through OfflineName.
    name->Set(LengthInUnits(seat.name) > kWhole ? PlayerNameUtils::OfflineName(seat.name) : seat.name);
    name->Object().Show();
  }
}

void DeleteConformationScript::OnCreate() {
  btnYes->onClick += {this, [] {
                        LoadSavedGameScreen::Instance()->Delete();
                        ScreenFlow::Instance()->ShowPrevScreen();
                      }};
  BtnNo->onClick += {this, [] { ScreenFlow::Instance()->ShowPrevScreen(); }};
}
