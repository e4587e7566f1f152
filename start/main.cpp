/*
 * Turns the command line into one run of the game: played in a window, played without one, or
 * drawn into a picture file. main reads the words into Arguments, fills in what was left out,
 * starts a server of its own if no server file was named, and builds the Game. Show then sets up
 * the phone, opens what was asked for, begins a match if there is one, and plays or draws. The
 * exit code is 0 for success, 1 when something can't be opened, loaded or saved, and 2 when
 * arguments are refused.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <string>

#include "base/Files.h"
#include "base/Log.h"
#include "base/Text.h"
#include "base/TwinFile.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/input/PhoneKeyboard.h"
#include "engine/template/Templates.h"
#include "match/setup/MatchOrder.h"
#include "phone/AdNetwork.h"
#include "phone/ShareSheet.h"
#include "server/OwnServer.h"
#include "start/Game.h"

namespace {

constexpr const char* kHelp = R"(varnel                       play
varnel --data FOLDER         use a separate installation, with its own player and settings
varnel --servers FILE        play against the servers in that file, not the game's own
varnel --link ADDRESS        start from a friend's link: https://play.varnel.example/?code=FRIEND
varnel --referrer TEXT       as if installed from the app store through such a link: utm=code%3DFRIEND
varnel --language CODE       use this language from now on: {LANGUAGES}
varnel --match MATCH         go straight into a match: pass,4  computer,2,hard,quick  online,2  saved
varnel --developer           with tools for developers and testers: tap the spanner
varnel --ads WORDS           how the ad networks behave: empty, late, silent, broken, closed, reward, muddled,
                             forbidden, or several, separated by commas
varnel --keyboard N          as on a phone: while somebody types, the lowest N units of the screen are hidden
varnel --headless            run without a window, in real time
       --seconds N           stop after N seconds
varnel --open NAME --shot FILE.png    save a picture of a template or scene
       --width N --screen WxH --frames N --notch N
)";

// The languages come from the enum, so a new one appears in the help by itself.
std::string Help() {
  std::string languages;
  for (LanguageType language : AllOf<LanguageType>())
    languages += (languages.empty() ? "" : ", ") + NameOf(language);
  return Replace(kHelp, "{LANGUAGES}", languages);
}

struct Arguments {
  std::string data, open, shot, servers, link, referrer, ads;
  std::optional<LanguageType> language;
  std::optional<MatchOrder> match;
  bool headless = false, developer = false, help = false;
  double seconds = 0;
  int width = 720, frames = 40;
  Vec2 screen{1080, 1920};
  float notch = 0, keyboard = 0;  // how much of the screen they hide, at the top and below
  // The name of a picture file alone makes a run draw instead of play; --headless makes no
  // difference to it.
  bool DrawsOnly() const { return !shot.empty(); }
};

// Read writes through these pointers to members, so a further option with a plain text needs only
// a field and a pair here.
constexpr std::pair<const char*, std::string Arguments::*> kTexts[] = {
    {"--data", &Arguments::data}, {"--servers", &Arguments::servers},   {"--link", &Arguments::link},
    {"--ads", &Arguments::ads},   {"--referrer", &Arguments::referrer}, {"--open", &Arguments::open},
    {"--shot", &Arguments::shot}};
constexpr std::pair<const char*, bool Arguments::*> kSwitches[] = {{"--headless", &Arguments::headless},
                                                                   {"--developer", &Arguments::developer},
                                                                   {"--help", &Arguments::help}};

// Answers false in every case, so a caller can report and give up in one expression.
bool Refuse(const char* why, const std::string& word) {
  std::fprintf(stderr, "varnel %s %s\n\n%s", why, word.c_str(), Help().c_str());
  return false;
}

bool Read(int count, char** words, Arguments& to) {
  for (int i = 1; i < count; ++i) {
    std::string word = words[i];
    auto isMeant = [&](auto& option) { return word == option.first; };
    if (auto found = std::ranges::find_if(kSwitches, isMeant); found != std::end(kSwitches)) {
      to.*found->second = true;
      continue;
    }
    // A word that is no switch takes the next word as its value, whatever that looks like: after
    // --data, the word --headless is a folder's name. At the end of the line the value is empty.
    std::string value = i + 1 < count ? words[++i] : "";
    if (auto found = std::ranges::find_if(kTexts, isMeant); found != std::end(kTexts)) {
      to.*found->second = value;
    } else if (word == "--language") {
      to.language = EnumFrom<LanguageType>(value);
      if (!to.language) return Refuse("doesn't speak", value);
    } else if (word == "--match") {
      to.match = MatchOrder::From(value);
      if (!to.match) return Refuse("doesn't know the match", value);
    } else if (word == "--seconds") {
      // A text without a number gives 0, the same as leaving the option out.
      to.seconds = std::atof(value.c_str());
    } else if (word == "--width") {
      // 5 becomes 16 and 20000 becomes 10000; a text without a number counts as 0 and becomes 16.
      to.width = std::clamp(std::atoi(value.c_str()), 16, 10'000);
    } else if (word == "--frames") {
      to.frames = std::atoi(value.c_str());
    } else if (word == "--screen") {
      // 720x1280 sets both sides; 720 alone sets the width and keeps the height of 1920.
      std::sscanf(value.c_str(), "%fx%f", &to.screen.x, &to.screen.y);
    } else if (word == "--notch") {
      to.notch = std::strtof(value.c_str(), nullptr);
    } else if (word == "--keyboard") {
      to.keyboard = std::strtof(value.c_str(), nullptr);
    } else {
      return Refuse("doesn't know", word);
    }
  }
  // Goes from left to right: no file named is fine, and Refuse speaks only when a named one can't
  // be read. Checking here reports it before anything has started.
  return to.servers.empty() || Files::Read(to.servers) || Refuse("can't read", to.servers);
}

// What the phone knows of how the game was started. False for ads that behave as none do.
bool TellPhone(const Arguments& arguments, Engine& engine) {
  ::Run::Entry entry(engine.TheRun());
  Of<Device>().launchLink = arguments.link;
  Of<Device>().installReferrer = arguments.referrer;
  // Without a window the share sheet keeps its own folder, so such runs aren't pointed at the
  // user's pictures.
  if (engine.TheWindow()) Of<ShareSheet>().folder = Files::PicturesOfThisUser();
  Of<Stage>().SetHidden(arguments.notch, 0);
  Of<PhoneKeyboard>().height = arguments.keyboard;
  return Of<AdNetworks>().Behave(arguments.ads) || Refuse("has no ads that are", arguments.ads);
}

void BeginMatch(const MatchOrder& match, Engine& engine) {
  ::Run::Entry entry(engine.TheRun());
  // A frame of length 0 does this without moving the game's time on.
  engine.Frame(0);  // the services wake
  match.type == EGameType::ONLINE ? match.BeginOnline() : match.Begin();
}

// Plays, or draws what was asked for. Answers the program's exit code.
int Show(const Arguments& arguments, Game& game) {
  Engine& engine = game.engine;
  // Comes before Open and BeginMatch, so that both find the link, the notch, the keyboard and the
  // ads as asked for.
  if (!TellPhone(arguments, engine)) return 2;
  if (!arguments.open.empty()) {
    ::Run::Entry entry(engine.TheRun());
    // Has to be set before Open, which copies the template.
    Of<Templates>().showSamples = arguments.DrawsOnly();
    if (!game.Open(arguments.open)) return 1;
  }
  if (arguments.match) BeginMatch(*arguments.match, engine);
  if (!arguments.DrawsOnly()) {
    engine.Play(arguments.seconds);
    return 0;
  }
  // The 40 frames of the default make about 1.3 seconds of game time, so what moves in at the
  // opening has time to do so before the picture is taken.
  for (int i = 0; i < arguments.frames; ++i) engine.Frame(1 / 30.);
  return Files::Write(arguments.shot, engine.Picture(arguments.width)) ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
  Arguments arguments;
  if (!Read(count, words, arguments)) return 2;
  if (arguments.help) {
    std::fputs(Help().c_str(), stdout);
    return 0;
  }
  bool drawsOnly = arguments.DrawsOnly();
  Loop loop(drawsOnly ? Loop::Time::Driven : Loop::Time::Real);
  // Pictures get a folder of their own, so drawing leaves the player's installation alone unless
  // --data names it.
  if (arguments.data.empty()) arguments.data = drawsOnly ? "/tmp/varnel-shots" : Files::OfThisUser();
  // Keeps pictures in one language, whatever was chosen in that folder before.
  if (drawsOnly && !arguments.language) arguments.language = LanguageType::EN;
  // Stands before the game and so is destroyed after it: the server is still there while the game
  // shuts down. The loop comes before both, as both are given it.
  std::optional<OwnServer> server;
  if (!drawsOnly && arguments.servers.empty()) {
    arguments.servers = GameServer::ServersFile(arguments.data);
    GameServer::Options options{arguments.data, Engine::Folder() + "/assets"};
    options.developer = arguments.developer;
    server.emplace(loop, options);
  }
  bool wantsWindow = !drawsOnly && !arguments.headless;
  // An online match keeps the splash; any other match begins on the services alone, as --open
  // does.
  bool isOffline = arguments.match && arguments.match->type != EGameType::ONLINE;
  // Show runs inside the try as well, so unreadable data is reported whether it turns up at the
  // start or during play.
  try {
    Game game(loop, {{arguments.data, wantsWindow, arguments.screen},
                     arguments.servers,
                     arguments.open.empty() && !isOffline,
                     arguments.language});
    if (!wantsWindow || game.engine.TheWindow()) return Show(arguments, game);
    std::fprintf(stderr,
                 "Varnel can't open a window: %s.\nTo save a picture of a screen instead: varnel --open "
                 "NAME --shot FILE.png\n",
                 game.engine.WhyNoWindow().c_str());
  } catch (const TwinFile::Unreadable& error) {
    std::fprintf(stderr, "Varnel can't start without the player's data: %s.\n", error.what());
  }
  return 1;
}
