#pragma once

#include <functional>
#include <string>

// Hands a text on to other apps: `Of<ShareSheet>()`. A desktop has no such sheet: here a message goes to the
// player's mail program, and everything else into the clipboard, to be pasted wherever the friends are.
class ShareSheet {
 public:
  void Copy(const std::string& text);
  // A picture, a PNG, is put beside the player's others, in the place of the one shared before. Answers the
  // end of its path, "Pictures/Varnel.png", or nothing when there is none or it can't be written.
  std::string Share(const std::string& text, const std::string& picture = {});
  // Straight into the app for messages; false when there is none.
  bool Send(const std::string& text) const;

  std::string copied;  // last
  std::string folder;  // of the player's pictures; they stay with the game when there is none
};
