#pragma once

#include <map>
#include <string>

#include "engine/core/Singleton.h"
#include "net/LoginTypes.h"
#include "social/FriendLists.h"

// What the friends' room asks of the server. The lists lie in `OfPlayer<FriendLists>()`.
class FriendRequests : public WholeRun<FriendRequests> {
 public:
  using Done = HandlerOf<bool>;  // whether the server has done it

  void Fetch(ListType list);
  // The server doesn't tell when friends go offline: a list that is looked at is fetched again this often.
  static constexpr double kFresh = 15;  // seconds
  // It was fetched, or something was changed in it; false when the server gave no answer.
  Event<ListType, bool> onList;

  // By the user's id, or by the number that players read out. What comes of it is said in a toast.
  void AddFriend(const std::string& userId, Done done = {});
  void Answer(const std::string& userId, bool isAccepted, Done done = {});
  void Remove(const std::string& userId, Done done = {});

 private:
  void OnStart() override;
  void OnSocket(SOCKET_STATE state);
  void FetchNews();
  template <class Row>
  void Take(ListType list, std::vector<Row> FriendLists::*place, int number, const std::string& answer);

  std::map<ListType, int> asked;  // only the last question's answer counts
};
