#pragma once

#include "engine/Component.h"
#include "engine/PerGame.h"

struct GameViewID {
  std::string Id;
  int Category = 0;
  bool operator==(const GameViewID&) const = default;
};

// A view of the game that others can find by its id while it exists.
class AbstractGameView {
 public:
  explicit AbstractGameView(GameViewID id);
  ~AbstractGameView();
  AbstractGameView(const AbstractGameView&) = delete;
  const GameViewID gameViewID;
};

// All views that exist, in the order in which they were made. Two may bear the same id.
struct GameViewController {
  static std::vector<const AbstractGameView*>& Views() { return m_Views; }

 private:
  static inline PerGame<std::vector<const AbstractGameView*>> m_Views;
};

inline AbstractGameView::AbstractGameView(GameViewID id) : gameViewID(std::move(id)) {
  GameViewController::Views().push_back(this);
}
inline AbstractGameView::~AbstractGameView() { std::erase(GameViewController::Views(), this); }

// A component that is found as a game view while it exists.
class AbstractGameViewMonoBehaviour : public Component {
 public:
  void OnCreate() override { abstractGameView.emplace(GetViewId()); }
  void OnDestroy() override { abstractGameView.reset(); }
  virtual GameViewID GetViewId() const = 0;

 private:
  std::optional<AbstractGameView> abstractGameView;
};

// The screen of a module, by the id that its designer gave it.
class BaseCanvasUIParentOfModule : public AbstractGameViewMonoBehaviour {
 public:
  explicit BaseCanvasUIParentOfModule(GameViewID gameViewID) : gameViewID(std::move(gameViewID)) {}
  GameViewID GetViewId() const override { return gameViewID; }

 private:
  const GameViewID gameViewID;
};
