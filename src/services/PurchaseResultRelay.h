#pragma once

#include "platform/Shop.h"

// Hands the results of purchases to the store. Those that come before the store listens wait for it, in their order.
struct PurchaseResultRelay {
  static void RegisterEarly();
  // The one listener, in place of an earlier one; it ends with its owner.
  static void Attach(const Entity* owner, std::function<void(const PurchaseResult&)> listener);
  // Takes the listener away, but only if it is this owner's.
  static void Detach(const Entity* owner);
};
