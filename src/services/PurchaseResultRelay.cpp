/*
 * Subscribes to the shop's results on behalf of the process, reports real payments to analytics
 * and passes each result to the attached listener, or buffers it while there is none. Reporting
 * happens on arrival, so results that Attach replays from the buffer aren't counted a second time.
 */
#include "services/PurchaseResultRelay.h"

#include <charconv>

#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/PerGame.h"
#include "platform/Analytics.h"

static PerGame<std::vector<PurchaseResult>> buffered;
static PerGame<std::function<void(const PurchaseResult&)>> listener;
static PerGame<Ref<Entity>> listening;
static PerGame<bool> isRegistered;
static PerGame<std::set<std::string>> reported;

// Tells analytics what was really paid, once for each transaction.
static void Report(const PurchaseResult& result) {
  if (!result.isSuccess || result.isRestored) return;
  // The insertion fails for an id seen before. Results without an id can't be compared, so they go
  // on to be reported each time.
  if (!result.transactionId.empty() && !reported->insert(result.transactionId).second) return;
  double price = 0;
  std::from_chars(result.price.data(), result.price.data() + result.price.size(), price);
  if (price <= 0 || result.currency.empty())
    return LogWarning("GameAnalytics business event skipped, no price for {}", result.productId);
  // Rounded, because a product of doubles may lie just below the whole cent and the cast to int
  // would cut it off: 4.99 twice gives 998.
  const double cents = std::nearbyint(price * result.quantity * 100);
  if (cents < 1 || cents > std::numeric_limits<int>::max()) return;
  const auto clean = [](std::string text, const char* otherwise, size_t most) {
    for (char& c : text) {
      if (!std::isalnum(uint8_t(c)) && !std::strchr(" -_.()!?", c)) c = '_';
    }
    return text.empty() ? otherwise : text.substr(0, most);
  };
  Analytics::Business(result.currency, int(cents), clean(result.extra.itemType, "iap", 64),
                      clean(result.productId, "unknown", 64), clean(result.extra.source, "store", 32));
}

void PurchaseResultRelay::RegisterEarly() {
  // A second subscription would deliver each result twice, so later calls, such as the one from
  // Attach, end here.
  if (std::exchange(*isRegistered, true)) return;
  Shop::Get().onResult.Add(&Engine::Get().Process(), [](const PurchaseResult& result) {
    Report(result);
    if (*listening) {
      (*listener)(result);
    } else {
      buffered->push_back(result);
    }
  });
}

void PurchaseResultRelay::Attach(const Entity* owner, std::function<void(const PurchaseResult&)> call) {
  RegisterEarly();
  listening = Ref<Entity>(owner->Id());
  listener = std::move(call);
  // The buffer is emptied before the loop, so a later Attach doesn't replay these results, and
  // nothing pushed meanwhile can disturb the iteration.
  for (const PurchaseResult& result : std::exchange(*buffered, {})) {
    Guard(owner, "a purchase that waited", [&] { (*listener)(result); });
  }
}

void PurchaseResultRelay::Detach(const Entity* owner) {
  if (listening->Id() == owner->Id()) listening = Ref<Entity>();
}
