#pragma once

#include "city/raid/RaidRecords.h"
#include "engine/template/Fields.h"
#include "engine/ui/Button.h"

// Whom the player may raid instead of the one that the server chose: first those who have raided them.
class RevengeManager : public Component {
 public:
  std::string Pref_PlayerProfile;  // the template of a row
  TEMPLATE_FIELDS(Pref_PlayerProfile, Content_Players, Obj_NoRevenge, Btn_CloseList)

 private:
  void OnCreate() override;
  void OnEnable() override;
  Ref<SceneObject> Content_Players, Obj_NoRevenge;
  Ref<Button> Btn_CloseList;
};

// One of them.
class RevengePlayerProfile : public Component {
 public:
  void SetData(const RaidRevengeData& revenge);
  TEMPLATE_FIELDS(Btn_Revenge, Txt_PlayerType, balance)

 private:
  void BtnAct_Revenge();
  RaidRevengeData ProfileData;
  Ref<Button> Btn_Revenge;
  Ref<::Text> Txt_PlayerType, balance;
};
