#pragma once

#include "app/AppManager.h"

// The game's own pages and addresses. One page holds the terms, the privacy policy and the frequent
// questions.
struct UrlLink {
  static std::string termsOfService() { return Start().privacyPolicy; }
  static std::string privacyPolicy() { return Start().privacyPolicy; }
  static std::string FAQLink() { return Start().privacyPolicy; }
  static std::string AndroidDownloadLink() { return Start().downloadStoreURL; }
  static std::string iOSDownloadLink() { return Start().downloadStoreURLIOS; }
  static std::string SupportEmail() { return Start().supportEmail; }
  static std::string moregamesLink() { return Start().moregames_url; }

 private:
  static const StartConfig& Start() { return AppManager::Instance()->GameConfigRef().start; }
};
