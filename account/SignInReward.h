#pragma once

class Image;
class Text;

// What signing in with Facebook brings, by the configuration's `fbrewardtype`.
struct SignInReward {
  const char *art, *offer;  // the offer's words take the amount
  static const SignInReward& Of(int type);

  // What it brings now, in its own words or in those of another term.
  static void Show(Text& words, Image& icon, const char* term = nullptr);
};
