#pragma once

#include "net/RestAPI.h"

// What players are told of a request that failed, where a feature has nothing better to say:
//
//   RestAPI::Call(NetworkConstant::gameFriendList, "GET", {this, found}, {this, OfferRetry});

// Nobody answered, or the server is in trouble: asked again, it may have another answer.
inline bool IsLost(const CRestErrorResponse& reply) {
  return reply.Status == 0 || reply.Status >= 500;
}

// The server has said no for good: asking again is no use, but the player's state there may be news.
inline bool IsRefused(const CRestErrorResponse& reply) {
  return reply.Status == 400;
}

// What the player saw is no longer so, perhaps because of their other phone. Nothing was done, nor charged.
inline bool IsOutdated(const CRestErrorResponse& reply) {
  return reply.Status == 409;
}

// Nobody answered, and the server can't be reached: offers to try again.
void OfferRetry(const CRestErrorResponse& reply);
void SayWentWrong(const CRestErrorResponse& reply);
// OfferRetry while the server can't be reached, else SayWentWrong.
void TellWhy(const CRestErrorResponse& reply);
// For developers: the bare status.
void ShowStatus(const CRestErrorResponse& reply);
