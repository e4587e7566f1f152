#pragma once

class Text;
struct RequestResponceData;

// The private match that an invitation leads to.
int BetOf(const RequestResponceData& invitation);  // in coins
void ShowMatch(const RequestResponceData& invitation, Text& bet, Text& rules);
