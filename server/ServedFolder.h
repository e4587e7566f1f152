#pragma once

#include <string>

// Held by the server whose players are kept in that folder, until it ends, however that happens: players who
// came to a second one there would meet none of their friends.
class ServedFolder {
 public:
  // Games may each bring their own server. One for several players is the only one.
  enum class Server { OfGame, ForAll };
  ServedFolder(const std::string& folder, Server server);
  ~ServedFolder();
  ServedFolder(const ServedFolder&) = delete;

  bool IsTaken() const { return isTaken; }  // by another server

 private:
  int hold;
  bool isTaken;
};
