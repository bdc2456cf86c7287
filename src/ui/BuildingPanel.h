#pragma once

#include "economy/UpgradeLine.h"
#include "engine/ModelView.h"
#include "ui/UIScreenController.h"
#include "ui/UI_TapAndHold.h"
#include "ui/WindowFrame.h"

// One line of upgrades: what it is worth now, what the next level adds and costs. Its button can be held.
class UpgradeRow : public Surface {
 public:
  UpgradeRow(UpgradeLine& line, std::string icon, std::string title);
  void OnCreate() override;
  // Texts change only when their values do, so this may run often.
  void Refresh();
  // The same row for another house.
  void SetLine(UpgradeLine& next) { line = &next, Refresh(); }
  // A thing of the world is shown by its own model.
  void ShowModel(const std::string& model);
  // What the next goal brings waits at the end of the bar.
  void ShowReward(const std::string& rewardIcon);
  // Points the player to it.
  void Highlight();
  Vec2 Wanted() override { return {920, 154}; }

  Event<> onBought;
  Ref<Button> button;

 private:
  void Buy();
  UpgradeLine* line;
  std::string icon, title;
  Ref<Image> image;
  Ref<ModelView> modelView;
  Ref<Text> name, value, price;
  Ref<Gauge> progress;
  Ref<UI_TapAndHold> hold;
};

// The panel of a building: it slides in from below, holds the camera on its building, and there is never more than one. A panel says
// what stands in it and where its building is.
class BuildingPanel : public Component, public IGameScreen {
 public:
  void OnCreate() override;
  std::string screenId() const override { return ClassName(*this); }
  bool IsScreenVisible() const override { return panel && panel->IsShown(); }

  void DisplayScreen(ScreenArgs args = {});
  void HideScreen(ScreenArgs args = {});
  // To the panel of a neighbour, sideways.
  void SwitchTo(BuildingPanel& next, bool toTheRight);

  Ref<WindowFrame> panel;

 protected:
  // Once, when the panel is first shown.
  virtual void Fill() = 0;
  virtual void FocusOnBuilding() {}
  // Each second while shown, and after each purchase.
  virtual void Refresh() {}
  // The building must not answer the tap that closed its panel.
  virtual void OnClosed() {}
  // Where the arrows at the sides lead; hidden without a neighbour.
  virtual BuildingPanel* Neighbour(bool /*toTheRight*/) { return nullptr; }
  virtual bool CanGo(bool toTheRight) { return Neighbour(toTheRight) != nullptr; }
  virtual void Go(bool toTheRight) { SwitchTo(*Neighbour(toTheRight), toTheRight); }

  Ref<UpgradeRow> AddRow(UpgradeLine& line, std::string icon, std::string title);
  void SetTitle(const std::string& title, const std::string& beside = {}) { panel->SetTitle(title, beside); }
  void SetHeaderColor(Color color) { panel->SetHeaderColor(color); }
  void RefreshAll();

  Ref<Column> rows;

 private:
  void Build();
  void Slide(Vec3 from, Vec3 to, bool hidesAtEnd);

  Ref<Button> leftArrow, rightArrow;
  std::vector<Ref<UpgradeRow>> lines;
};
