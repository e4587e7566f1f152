#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Preferences.h"

// What a phone knows about itself, and where it keeps the game's data: one folder, so that another folder is
// another phone.
class Device {
 public:
  // Before anything else asks for the device. Throws TwinFile::Unreadable when an installation lies there
  // that can't be read now.
  void SetDataFolder(const std::string& folder);
  const std::string& DataFolder() const { return folder; }
  Preferences& Plain();      // readable by whoever can read the folder
  Preferences& Protected();  // encrypted with a key made at installation
  void SavePreferences();
  std::function<void()> onNotSaved;  // what the player did may be lost; called once until it works again

  const std::string& Identifier();  // made at installation
  std::string Model() const;
  std::string System() const;
  int MemoryMegabytes() const;
  std::string Graphics() const { return "Software"; }  // what draws the pictures
  std::string version = "1.0.0.0";
  std::string launchLink;
  std::string installReferrer;  // what the app store says of where the player came from: "utm=code%3DAB12"
  bool hasNetwork = true;       // whether there is any network at all

  // In the player's browser or mail program. Only http, https and mailto; false for everything else.
  bool OpenAddress(const std::string& address) const;
  std::function<void(const std::string&)> opens;  // instead of those, when set
  void Vibrate();
  std::function<void()> vibrates;
  // The player has had enough: the game closes after this frame.
  void Quit();
  std::function<void()> quits;

 private:
  std::string folder, identifier;
  std::unique_ptr<Preferences> plain, hidden;
  bool isSaved = true;
};
