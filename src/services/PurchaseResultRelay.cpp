#include "services/PurchaseResultRelay.h"

#include "engine/Engine.h"
#include "engine/PerGame.h"

static PerGame<std::vector<PurchaseResult>> buffered;
static PerGame<std::function<void(const PurchaseResult&)>> listener;
static PerGame<Ref<Entity>> listening;
static PerGame<bool> isRegistered;

void PurchaseResultRelay::RegisterEarly() {
  if (std::exchange(*isRegistered, true)) return;
  Shop::Get().onResult.Add(&Engine::Get().Process(), [](const PurchaseResult& result) {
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
  for (const PurchaseResult& result : std::exchange(*buffered, {})) {
    Guard(owner, "a purchase that waited", [&] { (*listener)(result); });
  }
}

void PurchaseResultRelay::Detach(const Entity* owner) {
  if (listening->Id() == owner->Id()) listening = Ref<Entity>();
}
