#pragma once

#include "economy/UpgradeLine.h"
#include "engine/ModelView.h"
#include "widgets/UI_TapAndHold.h"
#include "widgets/WindowFrame.h"

class RvTicketButtonController;
class SpendButton;

// One line of upgrades: what it is worth now, what the next level adds and costs, and how far the next goal is. The
// button for cash can be held; gems go one by one.
class UpgradeRow : public InfoRow {
 public:
  // The text is the line's name. Under the same key with "_value" stands how its value is written, such as "{0} t".
  UpgradeRow(UpgradeLine& line, std::string icon, TextKey text);
  void OnCreate() override;
  Vec2 Wanted() override;
  // Texts change only when their values do, so this may run often.
  void Refresh();
  // The same row for another house.
  void SetLine(UpgradeLine& next) { line = &next, Refresh(); }
  const UpgradeLine& Line() const { return *line; }
  bool Shows(const UpgradeLine& other) const { return line == &other; }
  bool IsAtGoal() const { return line->IsAtMilestone(); }
  // Whether a running mission asks for this line.
  bool IsWanted() const;
  bool CanBuy() const { return button->IsActiveButton() && line->CanUpgrade(); }

  // Writes the value in place of the line itself.
  std::function<std::string()> describe;
  // What the line gives comes on top of something else: while it gives nothing yet, the row only shows what the first
  // level would add, such as "+10 t".
  bool isExtra = false;
  // Nothing more can be gained, whatever the level.
  bool isComplete = false;
  // A thing of the world is shown by its own model.
  void ShowModel(const std::string& model);
  // What the next goal brings waits at the end of the bar.
  void ShowReward(const std::string& rewardIcon);
  // Points the player to this row.
  void Highlight();

  // A player who is short of cash may pay so many gems for a level instead. With 0 that isn't offered.
  void OfferGems(int price);
  // Adds a button that gives something for an advert.
  Ref<RvTicketButtonController> AddAdvert(std::string analyticsPlacement);

  // Tutorials buy one level through a message of this name.
  void AnswerTo(const std::string& message);

  Event<> onBought;
  Ref<Button> button;
  Ref<SpendButton> gemButton;
  Ref<RvTicketButtonController> advert;
  Ref<Image> reward;

 private:
  void Buy();
  bool MustPressAgain() const;
  void BuyForGems();
  void Celebrate();
  void FillTo(float part);

  UpgradeLine* line;
  TextKey key;
  int gemsInsteadOfCash = 0;
  IdleCurrency priceWhenPressed;
  Ref<ModelView> modelView;
  Ref<Text> price, level, goal;
  Ref<Gauge> progress;
  Ref<Surface> missionMark;
  float filled = 0;
  Ref<Button> maximum;
  Ref<UI_TapAndHold> hold;
};
