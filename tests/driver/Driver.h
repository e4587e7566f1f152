#pragma once

#include <functional>
#include <string>

#include "base/Log.h"
#include "engine/core/SceneObject.h"
#include "server/GameServer.h"
#include "start/Game.h"
#include "tests/TestFolder.h"

// How a driven game begins.
struct Start {
  std::string data;        // an installation to go on with; else a new one, deleted with the driver
  std::string servers;     // plays against these; else against a server of its own
  std::string open;        // this template alone instead of the whole game, and no server
  std::string match;       // straight into this match on the device, "pass,2", as varnel --match does
  Loop* loop = nullptr;    // shared by several phones in one test
  bool server = true;      // false: nobody answers until StartServer
  bool developer = false;  // the server lets developers cheat
  // Each day's first login brings something, whose popup opens at home.
  bool loginRewards = false;
  int firstLevel = 21;     // where new accounts begin in the tutorials: here behind them all
  int64_t clockAhead = 0;  // milliseconds by which the server's clock is ahead of the phone's, which is wrong
  std::string language;    // of the server's machine, "de_AT.UTF-8"
};

// Plays the game as a person would, without a window and on a driven clock: minutes pass in a moment, and
// always in the same way. Between two calls time stands still.
//
//   Driver game;
//   NewPlayer(game);  // through the first start; see NewPlayer.h
//   game.Tap("btnComputer");
//   game.Tap("btnPlay");
//   EXPECT_TRUE(game.Until([&] { return game.Shows("LudoScreen"); }));
class Driver {
 public:
  explicit Driver(Start start = {});
  ~Driver();

  // Plays until the object can be tapped, and taps its middle. Fails after a minute of the game's time.
  // Nobody can tap what lies outside the screen.
  void Tap(const std::string& name);
  // Everything that a finger could tap now.
  std::vector<Ref<SceneObject>> Tappable();
  void Tap(SceneObject& object);
  // A tap in which no time passes, so that nothing has been answered yet. False where no finger comes.
  bool Press(SceneObject& object);
  void Drag(const std::string& name, Vec2 by, double seconds = 0.3);
  void Type(const std::string& text);
  void Back();
  // Plays until the condition holds; false after a minute, with a picture of what the screen showed.
  bool Until(const std::function<bool()>& condition);
  void Play(double seconds);

  // The nearest active object of that name, or a path's end; null when there is none.
  SceneObject* Find(const std::string& name);
  bool Shows(const std::string& name) { return Find(name) != nullptr; }
  std::string Text(const std::string& name);
  std::string opened;  // the page that the game showed last in the browser
  void Shot(const std::string& file, int width = 720);
  // Calls into the game.
  template <class F>
  auto In(F&& call) {
    ::Run::Entry entry(game->engine.TheRun());
    return call();
  }
  const std::string& Data() const { return data; }

  // The server that plays with it, as the phone beside it finds it:
  //   Driver other({.servers = game.ServersFile(), .loop = &game.TheLoop()});
  void StartServer();
  void StopServer() { server.reset(); }
  GameServer& Server() { return *server; }
  std::string ServersFile() const { return GameServer::ServersFile(data); }
  Loop& TheLoop() { return loop; }

 private:
  // A text that no table has is a fault of whatever shows it.
  Log::Listener missingTexts;
  std::unique_ptr<Loop> ownLoop;
  Loop& loop;
  TestFolder ownData;
  std::string data;
  bool developer, loginRewards;
  int firstLevel;
  int64_t clockAhead;
  std::string language;
  std::unique_ptr<GameServer> server;
  std::unique_ptr<Game> game;
};
