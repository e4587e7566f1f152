/*
 * Builds the page for a shared invitation: looks up the sender, fills a text and a link into the
 * template, and falls back to general words and the bare link when the sender is unknown or
 * deleted.
 */
#include "server/SharePage.h"

#include "base/GameLink.h"
#include "base/Text.h"
#include "server/GameServer.h"

namespace {

// Braces of the CSS are doubled because single ones mark the places that Fill replaces.
constexpr const char* kPage = R"(<!doctype html>
<html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Varnel</title><meta property="og:title" content="{0}"><meta property="og:type" content="website">
<style>body{{margin:0;min-height:100vh;display:grid;place-content:center;justify-items:center;gap:24px;
font:24px sans-serif;color:#fff;background:#4b39b5;text-align:center}}
h1{{font-size:72px;color:#ffe66b;margin:0}}a{{background:#35b120;color:#fff;padding:20px 56px;border-radius:32px;
text-decoration:none;font-weight:bold}}</style></head>
<body><h1>Varnel</h1><p>{0}</p><a href="{1}">Play</a></body></html>
)";

std::string Escaped(std::string text) {
  // The ampersand must go first, or the one in "&lt;" would be escaped again, to "&amp;lt;".
  for (auto [sign, name] : {std::pair("&", "&amp;"), {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}})
    text = Replace(text, sign, name);
  return text;
}

}  // namespace

HttpServer::Reply SharePage::Of(GameServer& server, const std::string& player) {
  // Cuts off whatever follows the id: "abc/x" gives "abc". Without a slash the whole string is
  // taken.
  auto sender = server.players.Find(player.substr(0, player.find('/')));
  bool isKnown = sender && sender->state != ACCOUNT_STATE::DELETED;
  std::string words =
      isKnown ? Escaped(sender->name) + " invites you to a match and a city" : "Race, win and build";
  std::string link = kGameLink;
  if (isKnown) link += "?code=" + sender->profile.playerId;
  return {200, Fill(kPage, words, Escaped(link)), "text/html; charset=utf-8", {}};
}
