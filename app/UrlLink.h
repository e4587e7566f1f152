#pragma once

// The game's own pages and addresses, as it was built with them. Where the configuration names another, that
// one counts.
struct UrlLink {
  static constexpr const char* privacyPolicy = "https://example.com/varnel/privacy";
  // The same page holds the terms and the frequent questions.
  static constexpr const char* termsOfService = privacyPolicy;
  static constexpr const char* FAQLink = privacyPolicy;
  static constexpr const char* AndroidDownloadLink = "https://example.com/varnel";
  static constexpr const char* iOSDownloadLink = "https://example.com/varnel/ios";
  static constexpr const char* SupportEmail = "support@example.com";
  static constexpr const char* moregamesLink = "https://example.com/games";
};
