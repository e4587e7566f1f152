#pragma once

#include <optional>
#include <string>

#include "app/EGameSfx.h"
#include "engine/template/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

// Somebody who explains, in a bubble that is as high as what they say.
class Speech : public Component {
 public:
  void Say(const std::string& term);
  TEMPLATE_FIELDS(bubble, words, speaker)

 private:
  Ref<SceneObject> bubble;
  Ref<::Text> words;
  Ref<Image> speaker;
  std::optional<EGameSfx> greeted;
};
