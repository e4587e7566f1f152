#pragma once

#include <map>
#include <string>

#include "engine/core/Singleton.h"

// Takes the link that the game was started with or, without one, installed through, once in an installation's
// life, and says what it carries: such as "code", the friend who sent it.
class DeepLinkManager : public WholeRun<DeepLinkManager> {
 public:
  using Query = std::map<std::string, std::string>;
  Event<Query> deepLinkParsed;
  // What follows the "?", or the whole text without one. Values stay as they are written; of a repeated key
  // the first counts.
  static Query GetQueryParameters(const std::string& link);

 private:
  void OnStart() override;
  void OnDeepLinkActivated(const std::string& link);
};
