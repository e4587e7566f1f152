#pragma once

#include <vector>

#include "engine/ui/Button.h"

struct ReferReward;

// A friend on the way to the prize: whether they have come, and what they bring.
class ReferStep : public Component {
 public:
  void Show(bool hasCome, const ReferReward& reward);
  TEMPLATE_FIELDS(face, friendIcon, toInvite, done, prize, icon, amount)

 private:
  void OnEnable() override;
  Ref<Image> face, prize, icon;
  Ref<SceneObject> friendIcon, toInvite, done;
  Ref<::Text> amount;
};

// What it brings to invite friends into the game, and the ways to do it.
class ReferAndEarnScreen : public Component {
 public:
  TEMPLATE_FIELDS(targetAchivedText, steps, prizeFrame, prizeFace, BtnInventory, prizeName, BtnNativeShare,
                  BtnFbshare, BtnWhatsAppShare, BtnInstaShare)

 private:
  void OnCreate() override;
  void OnEnable() override;
  void setdata();
  void ShowPrize(const ReferReward& reward);
  void Share(bool asMessage);
  void Fbshare();

  Ref<::Text> targetAchivedText, prizeName;
  std::vector<Ref<ReferStep>> steps;
  Ref<Image> prizeFrame, prizeFace;
  Ref<Button> BtnInventory, BtnNativeShare, BtnFbshare, BtnWhatsAppShare, BtnInstaShare;
};
