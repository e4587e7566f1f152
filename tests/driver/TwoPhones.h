#pragma once

#include "net/CBestHttpNetworkManager.h"
#include "tests/driver/NewPlayer.h"

// Two players at home, with a phone each, on one clock and against the first one's server.
struct TwoPhones : testing::Test {
  Driver ann, ben{{.servers = ann.ServersFile(), .loop = &ann.TheLoop()}};
  std::string annId, benId;

  void SetUp() override {
    for (auto [phone, id] : {std::pair(&ann, &annId), {&ben, &benId}}) {
      *id = NewPlayer(*phone);
      ASSERT_TRUE(phone->Until([] { return CBestHttpNetworkManager::Instance()->IsConnected(); }));
      phone->Play(1);
    }
  }
};
