#pragma once

struct OpenChestResponse;

// What the analytics are told of opened chests.
namespace ChestAnalytics {

// Everything in it, card by card.
void TellOfCards(const OpenChestResponse& opened);
// The same of one that the player was given, which counts beside the store's of its kind.
void TellOfGift(const OpenChestResponse& opened);
void TellOfMysteryCard(const OpenChestResponse& found);
}  // namespace ChestAnalytics
