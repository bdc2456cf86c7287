#pragma once

#include "engine/Ref.h"

// Something that may want to hear of moments of the whole game.
struct IGameNode {
  virtual ~IGameNode() = default;
};

struct IGameReadyForOffers : IGameNode {
  virtual void OnGameReadyForOffers() = 0;
};

// Tells all registered nodes, in order of registering, of moments of the whole game. Those that are destroyed leave by
// themselves; one that fails is logged and the rest still hear.
struct GameCallbacks {
  static void RegisterForGameCallbacks(const Ref<IGameNode>& node);
  static void DeregisterForGameCallbacks(const Ref<IGameNode>& node);
  static void OnGameReadyForOffers();
};
