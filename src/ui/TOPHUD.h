#pragma once

#include "engine/Enum.h"
#include "engine/Widget.h"

// What stands in the top bar. The lower row fills as the town grows.
ENUM(TopView, Cash, Gems, Trash, Settings, BizCash, MoonStone, Power, SolarPower, Population)

// The balances at the top of the screen. What changes gives a little jump.
class TOPHUD : public Component {
 public:
  void OnCreate() override;
  void OnFrame() override;
  void EnableTopHUD() { bar->Show(); }
  void DisableTopHUD() { bar->Hide(); }
  // Tutorials reveal the bar piece by piece.
  void ShowView(TopView view, bool show) { views.at(view)->SetShown(show); }
  // Each balance is a button, as gems lead to the store and the people to their panel. Coins fly to its icon.
  Ref<Button> View(TopView view) const { return views.at(view); }
  Ref<Widget> Icon(TopView view) const { return icons.at(view); }
  // Tells what a balance counts and where that comes from: for taps on balances that lead nowhere.
  static void Explain(TopView view);

  // These three show themselves with their first value.
  void UpdatePowerGenerationText(const std::string& required, const std::string& produced, bool isEnough = true);
  void UpdateSolarPowerGenerationText(const std::string& required, const std::string& produced, bool isEnough = true);
  void UpdatePopulationText(int population);

  // Points to the trash collected so far: by rings around it, or by an arrow for two seconds.
  void HighLightTrashCollectCountBg();
  void EnableArrowOnTrashCollectCountBg();
  // Points to the people in the bar, as the families have something to say.
  void EnableFingerOnPopulationButton();

 private:
  friend class RaisedTopHUD;
  Ref<Button> AddView(const Ref<Row>& row, TopView view, const std::string& icon, float width);
  void Follow(TopView view, Observable<std::string>& text);
  void SetText(TopView view, const std::string& text);
  void Fit(TopView view);
  void ShowText(TopView view, const std::string& text);
  void Raise(int by);
  // "2x" at the cash while earnings are multiplied, with a ring that tells how much of the offer has passed.
  void AddMultiplierBadge();

  Ref<Widget> bar;
  std::map<TopView, Ref<Button>> views;
  std::map<TopView, Ref<Widget>> icons;
  std::map<TopView, Ref<Text>> texts;
  Ref<Surface> trashCountArrow;
  int raised = 0;
  // The window's scale when the texts got their sizes.
  float fittedFor = 0;
};

// While one exists, the balances stand over all screens: in the store one wants to see what one has.
class RaisedTopHUD {
 public:
  RaisedTopHUD();
  ~RaisedTopHUD();
  RaisedTopHUD(const RaisedTopHUD&) = delete;

 private:
  Ref<TOPHUD> hud;
};
