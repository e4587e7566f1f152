#pragma once

// Begins the practice match: on the real board, against one computer player, and with dice that fall as they
// should. It can be left at any time and played as often as the player likes.
struct FtueController {
  static void Begin();
};
