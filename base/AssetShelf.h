#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/HttpServer.h"
#include "base/Record.h"

// One file of an asset store and the keys of what it can't be shown without.
struct AssetEntry {
  std::string file;  // its path below the catalogue's address
  std::string hash;  // SHA-256 in hexadecimal digits
  int64_t size = 0;
  std::vector<std::string> needs;
  RECORD(file, hash, size, needs)
};

struct AssetCatalogue {
  std::map<std::string, AssetEntry> assets;  // by key
  RECORD(assets)
};

// The hashes of all catalogues of a store, by name: one that has changed is another version.
struct AssetVersions {
  std::map<std::string, std::string> catalogues;
  RECORD(catalogues)
};

// The server's end of an asset store. Each folder in it is a catalogue. A file's key is its path there, for
// .xml and .json files without the ending; it needs all that lies in a folder of its own name beside it:
//
//   city/Ship.xml         "Ship", which needs
//   city/Ship/sail.png    "Ship/sail.png"
//
// The folder is read at the first request, and only what was found then is ever served.
class AssetShelf {
 public:
  explicit AssetShelf(std::string folder) : folder(std::move(folder)) {}
  // The reply to a request for this path below the store's address: "/versions.json", "/city.json",
  // "/city/Ship.xml".
  HttpServer::Reply Answer(std::string_view path);

 private:
  void Read();

  std::string folder;
  std::map<std::string, std::string, std::less<>> texts;  // by path
  std::map<std::string, std::string, std::less<>> files;  // where they lie, by path
};
