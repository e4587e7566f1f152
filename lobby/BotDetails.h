#pragma once

#include "engine/template/Fields.h"
#include "engine/ui/Text.h"

// Among the developers' tools: which seats of an online match the server plays, and how.
class BotDetails : public Component {
 public:
  TEMPLATE_FIELDS(Text_BotDetails)

 private:
  void OnFrame() override;
  Ref<::Text> Text_BotDetails;
};
