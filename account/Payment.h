#pragma once

#include <string>

#include "net/Purse.h"

struct CRestErrorResponse;

// What something costs, while the server is asked for it:
//
//   Payment price("chest slot", {.gems = pack.gems});
//   if (!price.Begin()) return;
//   RestAPI::Call(..., {this, [=](auto&) { price.Book(); }},
//                 {this, [=](auto& reply) { price.OnFailed(reply); }});
class Payment {
 public:
  Payment(std::string name, const Money& price) : name(std::move(name)), price(price) {}
  // Takes it off what is shown. With too little the player is led to more of it, and nothing else happens.
  bool Begin() const;
  void Book() const;
  // Instead, where the answer tells what the player has now.
  void Settle(const Balance& now) const { Of<Purse>().Take(now, name); }
  // Says what has happened. Without an answer the next balance tells whether it was paid.
  void OnFailed(const CRestErrorResponse& reply) const;

 private:
  std::string name;  // under which the purse holds it
  Money price;
};
