#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// A player as raids show them: with picture, frame and name.
class RaidPlayer : public Component {
 public:
  void Show(const std::string& name, const std::string& pImg, int frameId);
  TEMPLATE_FIELDS(playerName, playerProfileImage, imgFrame)

 private:
  Ref<::Text> playerName;
  Ref<Image> playerProfileImage, imgFrame;
};
