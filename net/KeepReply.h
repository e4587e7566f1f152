#pragma once

#include "app/AppManager.h"
#include "app/OfPlayer.h"
#include "net/RestAPI.h"

// Keeps the record that the server answers where all features read it, then goes on. An answer that can't be
// read counts as an empty one:
//
//   RestAPI::Call(NetworkConstant::referrals_list, "GET", KeepReply(this, &Invitations::referNEReferalListData), ...);
template <class State>
State& StateOf() {
  if constexpr (std::is_same_v<State, AppManager>)
    return *AppManager::Instance();
  else
    return OfPlayer<State>();
}
template <class State, class T>
RestAPI::Success KeepReply(Entity* owner, T State::*place, std::function<void()> then = {}) {
  return {owner, [place, then = std::move(then)](const CRestResponse& reply) {
            T answer;
            if (!ReadJson(reply.Data, answer)) answer = {};
            StateOf<State>().*place = std::move(answer);
            if (then) then();
          }};
}
