#pragma once

#include "ui/UIScreenController.h"
#include "widgets/UpgradeRow.h"

class ChosenMark;
class NewParticleHandlerFactory;
class TownBuilding;

// The panel of a building: it slides in from below, holds the camera on its building, and there is never more than one.
// A panel says what stands in it and where its building is.
class BuildingPanel : public Component, public IGameScreen {
 public:
  void OnCreate() override;
  std::string screenId() const override { return ClassName(*this); }
  bool IsScreenVisible() const override { return panel && panel->IsShown(); }

  void DisplayScreen(ScreenArgs args = {});
  void HideScreen(ScreenArgs args = {});
  // Slides sideways to the panel of a neighbour.
  void SwitchTo(BuildingPanel& next, bool toTheRight);
  // Shows this line and points to it.
  void PlayHighLight(const UpgradeLine& line);
  // Whether an advert may follow when the panel is closed: usually after a tap on its cross, not after one beside it.
  virtual bool MayEndWithAdvert(bool isTapBeside) const { return !isTapBeside; }

  Ref<WindowFrame> panel;

 protected:
  // Once, when the panel is first shown.
  virtual void Fill() = 0;
  // The building that is tapped to come here.
  virtual Ref<TownBuilding> Home() const = 0;
  // Each second while shown, and after each purchase. Unless a panel does more here, its title is what stood on the
  // building's lock.
  virtual void Refresh();
  virtual void OnOpened() {}
  virtual void OnClosed() {}
  // Turns to the page on which this line stands.
  virtual void TurnTo(const UpgradeLine& /*line*/) {}
  // Whether the panel opens with what a mission asks for. Not where the player has tapped the very thing that it shows.
  virtual bool TurnsToMissions() const { return true; }
  // Where the arrows at the sides lead; hidden without a neighbour.
  virtual BuildingPanel* Neighbour(bool /*toTheRight*/) { return nullptr; }
  virtual bool CanGo(bool toTheRight) { return Neighbour(toTheRight) != nullptr; }
  virtual void Go(bool toTheRight) { SwitchTo(*Neighbour(toTheRight), toTheRight); }
  // The arrows stand above the tallest panel to which they lead. This is its height, or 0 where all are as tall as this
  // one.
  virtual float TallestPage();

  Ref<UpgradeRow> AddRow(UpgradeLine& line, std::string icon, TextKey text);
  // A building that is still closed stands here as what comes next, and a button leads to it. Its texts are "title" and
  // "promise" of that table.
  void AddNextStep(const std::string& icon, const std::string& table, const Ref<TownBuilding>& building);
  // The thing that the panel is about, as it looks in town.
  void ShowPicture(const std::string& model);
  // Something was bought: the building shows it for a moment.
  void PlayParticle();
  void SetTitle(const std::string& title, const std::string& beside = {}) { panel->SetTitle(title, beside); }
  void SetHeaderColor(Color color) { panel->SetHeaderColor(color); }
  void RefreshAll();
  // For what matters more than a mission's wish just now.
  void PointTo(const Ref<Widget>& button);

  // Where new rows go.
  Ref<Column> rows;
  // Above the rows: what the machines here wait for while they stand idle.
  Ref<InfoRow> need;

 private:
  void Build();
  // False as soon as the panel slides out.
  bool IsOpen() const;
  void TellNeed();
  void PlaceArrows();
  void ShowHome();
  void Slide(Vec3 from, Vec3 to, bool hidesAtEnd);
  // The row on this page that a running mission asks for.
  Ref<UpgradeRow> WantedRow() const;
  void TurnToWanted();
  void PointToWanted();

  std::function<void()> help;
  Ref<Button> leftArrow, rightArrow;
  Ref<ModelView> picture;
  Ref<ChosenMark> mark;
  Ref<NewParticleHandlerFactory> sparks;
  Tween sparksEnd;
  // When the player last did something here, or was shown what to do.
  double idleSince = 0;
  std::vector<Ref<UpgradeRow>> lines;
  std::vector<std::pair<Ref<InfoRow>, Ref<TownBuilding>>> nextSteps;
};
