#include "match/MatchChat.h"

#include "app/AppManager.h"
#include "app/GameConfig.h"
#include "app/LocalizationManager.h"
#include "base/Text.h"

// "Good luck!" is translated under "chat.say.good-luck".
static std::string TermOf(const std::string& text) {
  std::string id;
  for (char c : ToLower(text)) {
    if (c >= 'a' && c <= 'z')
      id += c;
    else if (c == ' ')
      id += '-';
  }
  return "chat.say." + id;
}

std::string QuickText(int index) {
  auto& texts = AppManager::Instance()->GameConfigRef().quickChat.strMsg;
  if (index < 0 || index >= int(texts.size())) return "";
  const std::string &text = texts[size_t(index)], term = TermOf(text);
  auto terms = LocalizationManager::Instance();
  return terms->HasTerm(term) ? terms->GetTerm(term) : text;
}
