#pragma once

#include "menu/MenuPage.h"
#include "net/ProfileRecords.h"
#include "social/profile/CountryChoice.h"
#include "social/profile/ProfileChoice.h"

class InputField;
enum class EquipmentItemType;

// Where players choose how others see them: name, picture, frame and country. Until the server has taken it
// nothing changes, and whoever goes back has changed nothing.
class PlayerProfileEditScreen : public MenuPage {
 public:
  TEMPLATE_FIELDS(playerProfile, frame, playerName, playerNameInfo, btnCountry, countryFlag, countryName,
                  countries, avatarButton, frameButton, avatarGroup, frameGroup, avatarContent, frameContent,
                  saveBtn, SaveBtnText, saving)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnBack() override;
  void ComeBack();
  void ShowOwn();
  void BuildAvatars();
  void BuildFrames();
  void AddMore(SceneObject& cells, EquipmentItemType kind);
  void ShowTab(bool frames);
  void SelectAvatar(const std::string& pImg);
  void SelectFrame(int frameId);
  void SelectCountry(const std::string& code);
  void OnNameEnd();
  void Save();
  void SetSaving(bool on);
  void OnSaved(bool isSaved);
  Routine Leave(int frameId);

  CPlayerProfileData wish;
  int curSelectedFrameIndex = 0;
  std::vector<std::pair<std::string, Ref<ProfileChoice>>> m_listOfAvatarPic;  // by what stands for them
  std::vector<std::pair<int, Ref<ProfileChoice>>> m_listOfFramePic;           // by their ids
  Ref<Image> playerProfile, frame;
  Ref<InputField> playerName;
  Ref<::Text> countryFlag, countryName;
  Ref<CountryChoice> countries;
  Ref<Button> btnCountry, avatarButton, frameButton, saveBtn;
  Ref<SceneObject> playerNameInfo, avatarGroup, frameGroup, avatarContent, frameContent, SaveBtnText, saving;
};
