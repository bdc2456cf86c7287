#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

// How a panel is opened or closed.
struct ScreenArgs {
  // No slide, no camera, and other panels stay: for code that does all that itself.
  bool ignoreCloseAnimation = false;
  // What the panel turned to while it stayed open: "House_1 ==> House_2".
  std::string change{};
};

struct IGameScreen {
  virtual ~IGameScreen() = default;
  virtual std::string screenId() const { return ClassName(typeid(*this)); }
  // What reports call the screen.
  virtual std::string screenTitle() const { return screenId(); }
  virtual bool IsScreenVisible() const = 0;
  // Called when something was bought for real money while the screen is open, so that it can show the change at once.
  virtual void OnIapPurchased(const std::string& /*localID*/) {}
};

// Knows every window that can be opened, and in which order those now open were.
class UIScreenController {
 public:
  void AddInstanceIfNotAdded(const Ref<IGameScreen>& screen) { Entry(screen); }
  void RemoveInstance(const Ref<IGameScreen>& screen);
  // Whether it's open: one that slides out is still seen, but closed.
  bool ContainAndVisible(const std::string& id) const;
  // Of popups of one class, the first.
  Ref<IGameScreen> Find(const std::string& id) const;
  template <class T>
  Ref<T> GetScreenOrDefault() const {
    return Ref<T>(Find(ClassName(typeid(T))).Id());
  }
  std::vector<std::string> GetAllScreens() const;
  // All that are seen, those that slide out, too.
  std::vector<std::string> GetAllActiveScreens() const;
  // The visible one that was opened last; empty when there is none.
  Ref<IGameScreen> GetTopActiveScreen() const;
  bool IsAllScreenOff() const { return GetAllActiveScreens().empty(); }

  void OnScreenVisible(const Ref<IGameScreen>& screen);
  void OnScreenHide(const Ref<IGameScreen>& screen);
  void OnScreenStateChanged(const Ref<IGameScreen>& screen, const ScreenArgs& args) {
    OnScreenStateChangedEvent.Raise(screen, args);
  }
  // Tells all open screens what was bought for real money, by the store's own name for it.
  void BroadCast_OnIapPurchased(const std::string& localID);
  // Raises onAllScreenClosed a second from now, or as soon as all are closed.
  void CheckIfAllScreensAreClosed() { fired = false, timer = 1; }
  // Once a frame.
  void UpdateLoop();

  Event<Ref<IGameScreen>> OnScreenEnableEvent, OnScreenDisableEvent;
  Event<Ref<IGameScreen>, ScreenArgs> OnScreenStateChangedEvent;
  // A second after the last window was closed.
  Event<> onAllScreenClosed;

 private:
  struct ScreenInternalData {
    std::string id;
    Ref<IGameScreen> view;
    // The same screen as `view`, as long as that isn't empty. A pointer is quicker to follow, and all screens are asked
    // in each frame in which something waits.
    IGameScreen* screen;
    bool isActive = false;
    int orderNum = -1;
  };
  ScreenInternalData& Entry(const Ref<IGameScreen>& screen);
  std::vector<ScreenInternalData> ActiveEntries() const;

  std::vector<ScreenInternalData> screens;
  int displayCounter = 0;
  float timer = 0;
  bool fired = true;
};
