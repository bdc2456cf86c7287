#include <gtest/gtest.h>

#include "engine/Engine.h"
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
