/*
 * Defines the names under which events and their values are reported. Each enumerator is spelled
 * exactly as the text that NameOf gives for it, so renaming one changes what is sent. An
 * ANALYTIC_EVENTS member names the event itself, while the enumerations made by EVENT_VALUES
 * supply the keys that go with it. They are scoped, so a name such as daily_goal or emoji can be
 * both an event and a source without a clash.
 */
#pragma once

#include "base/Record.h"
#include "net/Currencies.h"

// The vocabulary of the analytics. Whoever evaluates the events knows them by these names, so none may
// change.

enum class ANALYTIC_EVENTS {
  // Numbering starts at 0 and runs on by one, so an event inserted in the middle shifts the
  // numbers of those after it up to the next fixed one.
  ftue,
  daily_goal,
  star_milestone,
  result_screen,
  mode_type,
  mode_status,
  bank_metagame,
  business_building_metagame,
  police_metagame,
  pirate_metagame,
  // Earned and spent come in pairs, one for each currency. GameEconomyTrackingEvent shapes its key
  // by them: coins and gems get the range of the amount, bricks_earned the bank's level at most,
  // while bricks_spend and both energy events keep the bare name of the source.
  coins_earned,
  coins_spend,
  gems_earned,
  gems_spend,
  bricks_earned,
  bricks_spend,
  energy_earned,
  energy_spend,
  emoji,
  rewarded_video_start,
  rewarded_video_complete,
  in_app_purchase_initiate,
  // The event before it has number 21, so 22 belongs to no event. The numbers therefore have a
  // gap, and tap ends at 38 although there are only 38 events. Don't loop over them or use them as
  // an index without allowing for it.
  dice_logic = 23,
  undo_use,
  bankruptcy_popup_shown,
  bankruptcy_popup_click,
  botinteraction,
  pirate_treasure,
  auto_play,
  shield_earned,
  feature_popup,
  gacha_chest,
  banner_ads,
  interstitial_ads,
  ftue_events,
  out_of_currency,
  settings,
  tap
};
// Repeats the enumerators by hand: a new event has to be added in both places. EVENT_VALUES below
// avoids this by using one list for both, but that leaves no room for a fixed number like the one
// of dice_logic.
ENUM_NAMES(ANALYTIC_EVENTS, ftue, daily_goal, star_milestone, result_screen, mode_type, mode_status,
           bank_metagame, business_building_metagame, police_metagame, pirate_metagame, coins_earned,
           coins_spend, gems_earned, gems_spend, bricks_earned, bricks_spend, energy_earned, energy_spend,
           emoji, rewarded_video_start, rewarded_video_complete, in_app_purchase_initiate, dice_logic,
           undo_use, bankruptcy_popup_shown, bankruptcy_popup_click, botinteraction, pirate_treasure,
           auto_play, shield_earned, feature_popup, gacha_chest, banner_ads, interstitial_ads, ftue_events,
           out_of_currency, settings, tap)

constexpr ANALYTIC_EVENTS EarnedEventOf(GACHA::CurrencyType currency) {
  // Indexed by the currency's number, so the order must follow CurrencyType: 0 is coins, 1 bricks,
  // 2 gems, 3 energy. Swapping two entries would still compile and would report one currency as
  // the other.
  constexpr ANALYTIC_EVENTS events[] = {ANALYTIC_EVENTS::coins_earned, ANALYTIC_EVENTS::bricks_earned,
                                        ANALYTIC_EVENTS::gems_earned, ANALYTIC_EVENTS::energy_earned};
  // The number must be 0 to 3, as the table has no entry for anything else. A new currency needs
  // its own earned event here before it is passed in.
  return events[static_cast<int>(currency)];
}

// An enumeration of values for events, and their names.
#define EVENT_VALUES(Enum, ...)    \
  enum class Enum { __VA_ARGS__ }; \
  ENUM_NAMES(Enum, __VA_ARGS__)

// Steps of the tutorial.
EVENT_VALUES(FTUE_PARAMETERS, ftue_launch_game, ftue_consent_popup, ftue_rules_understood,
             ftue_rules_not_understood, ftue_first_game_narration, ftue_first_dice_roll,
             ftue_first_dice_roll_skip, ftue_first_reroll, ftue_first_reroll_skip, ftue_first_tokenout,
             ftue_first_tokenout_skip, ftue_kill_opponent, ftue_kill_opponent_skip, ftue_safe, ftue_safe_skip,
             ftue_tokenhome_win, ftue_tokenhome_win_skip, ftue_narrationafter_win,
             ftue_free_bricks_reward_claim, ftue_build_button_tap, ftue_cleared_land_click, ftue_bank_build,
             ftue_bank_full, ftue_bank_collect, ftue_ludo_tap, ftue_first_game_start, ftue_first_game_exit,
             ftue_first_game_complete, ftue_ship_unlocked, ftue_raid_tap, ftue_raid_success, ftue_shield_tap,
             ftue_shield_activated, ftue_tap_business_area, ftue_hammer_tap, ftue_build_tap,
             ftue_bank_raided_info_shown, ftue_bank_repair, tap, ftue_login_guest, ftue_login_facebook,
             ftue_login_google, ftue_login_ios)

EVENT_VALUES(DAILYGOAL_PARAMETERS, daily_goal_easy_completed, daily_goal_medium_completed,
             daily_goal_hard_completed, daily_goal_easy_reward_collected, daily_goal_medium_reward_collected,
             daily_goal_hard_reward_collected, goal_reset_ad, goal_reset_gems, new_goal_reset,
             chest_collected_daily_goal, easy_goal_discarded, medium_goal_discarded, hard_goal_discarded,
             easy_goal_discarded_without_progress, medium_goal_discarded_without_progress,
             hard_goal_discarded_without_progress)

// On the result screen. What was played follows: "rematch_offer_classic_2p".
EVENT_VALUES(REULT_PARAMETERS, rematch_offer_, rematch_accept_, rematch_successfull_, build_business_click_,
             next_game_start_, share_result_, not_enough_coin_popup_)

EVENT_VALUES(RAIDREVENGE_PARAMETERS, revenge_buttonclick, revenge_no_users, revengelist_playercount_,
             revengelist_buttonclick)

EVENT_VALUES(START_MILESTONE, milestone_unlocked, milestone_claimed)

EVENT_VALUES(RewardVideoKey, adreward_coins, adreward_gems, adreward_energy)

// Where coins, gems, bricks and energy come from and go to.
EVENT_VALUES(GameEconomyKeyEvents, online_game_win, daily_goals, bank_collect, raid_collect, revenge_collect,
             daily_bonus, star_milestone, business_complete, kill_chest, rewarded_video, online_game_entry,
             bank_restore, gift_chat, emoji, daily_goal, level_up_bonus, undo_2p_online, undo_3p_online,
             undo_4p_online, bank_upgrade, reset_daily_goal, new_daily_goal, kill_reward, home_reward,
             win_reward, build, raid, revenge, police_hire, free_coins, event_piratetreasure)

#undef EVENT_VALUES
