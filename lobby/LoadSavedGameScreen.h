#pragma once

#include "engine/core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Scroll.h"
#include "match/SavedGames.h"

// The matches on this device that wait to be played on, the latest at the top.
class LoadSavedGameScreen : public Singleton<LoadSavedGameScreen> {
 public:
  TEMPLATE_FIELDS(SaveGameLists, TxtNoSavedGame, btnNew)
  // Asks first; the question then calls Delete.
  void AskToDelete(int saveGameId);
  void Delete();

 private:
  void OnInstance() override;
  void OnEnable() override { Show(); }
  void Show();

  Ref<Scroll> SaveGameLists;
  Ref<SceneObject> TxtNoSavedGame;
  Ref<Button> btnNew;  // leads to one, when there is none
  int deleteIndex = 0;
};

class SavedGameDataRow : public Component {
 public:
  TEMPLATE_FIELDS(TxtHeader, TxtDate, PlayerDetails, BtnPlay, BtnDelete)
  void Show(const SavedGameData& saved);

 private:
  void OnCreate() override;

  Ref<::Text> TxtHeader, TxtDate;
  std::vector<Ref<::Text>> PlayerDetails;  // by EColor
  Ref<Button> BtnPlay, BtnDelete;
  SavedGameData saved;
};

class DeleteConformationScript : public Component {
 public:
  TEMPLATE_FIELDS(btnYes, BtnNo)

 private:
  void OnCreate() override;
  Ref<Button> btnYes, BtnNo;
};
