/*
 * Takes a lock on the folder without waiting, shared among games' own servers and exclusive for
 * one that serves everybody, and holds it through the open descriptor.
 */
#include "server/ServedFolder.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

#include "base/Files.h"

ServedFolder::ServedFolder(const std::string& folder, Server server) {
  Files::MakeFolder(folder);
  hold = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  int kind = server == Server::OfGame ? LOCK_SH : LOCK_EX;
  // Only a lock held elsewhere counts as taken; a folder that can't be opened doesn't.
  isTaken = hold >= 0 && ::flock(hold, kind | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

ServedFolder::~ServedFolder() {
  if (hold >= 0) ::close(hold);
}
