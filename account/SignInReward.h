#pragma once

// What signing in with Facebook brings, by the configuration's `fbrewardtype`.
struct SignInReward {
  const char *art, *offer;  // the offer's words take the amount
  static const SignInReward& Of(int type);
};

inline constexpr SignInReward kSignInRewards[] = {{"icons/coin", "accounts.get-coins"},
                                                  {"icons/brick", "accounts.get-bricks"},
                                                  {"icons/gem", "accounts.get-gems"},
                                                  {"icons/energy", "accounts.get-energy"}};

inline const SignInReward& SignInReward::Of(int type) {
  constexpr int kGems = 2;
  return kSignInRewards[type >= 0 && type < 4 ? type : kGems];
}
