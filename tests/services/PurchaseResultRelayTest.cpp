#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "platform/Journal.h"
#include "services/PurchaseResultRelay.h"

struct TestStore : Component {};

TEST(PurchaseResultRelay, EachResultReachesTheStoreOnce) {
  Engine engine{{}};
  PurchaseResultRelay::RegisterEarly();
  PurchaseResultRelay::RegisterEarly();
  const auto buy = [](const char* product) { Shop::Get().onResult.Raise({.productId = product}); };
  std::string got;
  const auto listen = [&](const PurchaseResult& result) { got += result.productId; };
  buy("a"), buy("b");
  const Ref<TestStore> store = engine.Scene().Create<TestStore>(), other = engine.Scene().Create<TestStore>();
  PurchaseResultRelay::Attach(store.Get(), listen);
  buy("c");
  EXPECT_EQ(got, "abc");
  PurchaseResultRelay::Detach(other.Get());
  buy("d");
  store->Destroy();
  buy("e");
  EXPECT_EQ(got, "abcd");
  PurchaseResultRelay::Attach(other.Get(), listen);
  EXPECT_EQ(got, "abcde");
}

TEST(PurchaseResultRelay, WhatWasPaidIsReportedInCentsOnceATransaction) {
  Engine engine{{}};
  PurchaseResultRelay::RegisterEarly();
  const PurchaseResult paid{
      .productId = "a/b", .isSuccess = true, .transactionId = "1", .quantity = 2, .price = "4.99", .currency = "USD"};
  PurchaseResult restored = paid;
  restored.transactionId = "2";
  restored.isRestored = true;
  for (const PurchaseResult& result : {paid, paid, restored}) Shop::Get().onResult.Raise(result);
  std::string told;
  for (const Journal::Entry& entry : Journal::Entries()) told += entry.name + WriteJson(entry.details);
  EXPECT_EQ(told.find("998"), told.rfind("998"));
  EXPECT_NE(told.find("998"), std::string::npos);
  EXPECT_NE(told.find("a_b"), std::string::npos);
}
