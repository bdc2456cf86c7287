/*
 * Keeps one list of nodes and, for each moment, calls those among them that implement that
 * moment's interface. A new moment needs an interface derived from IGameNode and a method that
 * hands Broadcast the call to make.
 */
#include "save/GameCallbacks.h"

#include "engine/Component.h"
#include "engine/Log.h"
#include "engine/PerGame.h"

static PerGame<std::vector<Ref<IGameNode>>> registeredNodes;

void GameCallbacks::RegisterForGameCallbacks(const Ref<IGameNode>& node) {
  // References whose node is gone are dropped at registering, so they don't pile up.
  std::erase_if(*registeredNodes, [](const Ref<IGameNode>& known) { return !known; });
  if (std::find(registeredNodes->begin(), registeredNodes->end(), node) == registeredNodes->end()) {
    registeredNodes->push_back(node);
  }
}

void GameCallbacks::DeregisterForGameCallbacks(const Ref<IGameNode>& node) { std::erase(*registeredNodes, node); }

// Calls those that implement the interface. The list is copied: nodes may come and go meanwhile.
template <class Interface, class Call>
static void Broadcast(const char* moment, Call call) {
  // A node registered during the calls hears only the next moment; one deregistered meanwhile may
  // still be called.
  const std::vector<Ref<IGameNode>> nodes = registeredNodes;
  for (const Ref<IGameNode>& node : nodes) {
    // Gives null for a node without this interface and also for a null pointer, so both are
    // skipped.
    Interface* listener = dynamic_cast<Interface*>(node.Get());
    if (!listener) continue;
    try {
      call(*listener);
    } catch (const std::exception& failure) {
      LogError("Error in {} {} callback: {}", ClassName(typeid(*listener)), moment, failure.what());
    }
  }
}

void GameCallbacks::OnGameReadyForOffers() {
  Broadcast<IGameReadyForOffers>("ready for offers", [](IGameReadyForOffers& node) { node.OnGameReadyForOffers(); });
}
