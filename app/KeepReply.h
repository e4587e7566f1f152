#pragma once

#include "app/OfPlayer.h"
#include "net/RestAPI.h"

// Keeps the record that the server answers in the state of its room, then goes on. An answer that can't be
// read counts as an empty one:
//
//   RestAPI::Call(NetworkConstant::referrals_list, "GET", KeepReply(this,
//   &Invitations::referNEReferalListData), ...);
template <class State, class T>
RestAPI::Success KeepReply(Entity* owner, T State::*place, std::function<void()> then = {}) {
  return {owner, [place, then = std::move(then)](const CRestResponse& reply) {
            T answer;
            if (!ReadJson(reply.Data, answer)) answer = {};
            OfPlayer<State>().*place = std::move(answer);
            if (then) then();
          }};
}
