#pragma once

struct OpenChestResponse;

// What the analytics are told of opened chests.
namespace ChestAnalytics {

// Everything in it, card by card.
void TellOfCards(const OpenChestResponse& opened);
void TellOfMysteryCard(const OpenChestResponse& found);
}  // namespace ChestAnalytics
