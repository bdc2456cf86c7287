#pragma once

#include "engine/ModelView.h"
#include "minigame/LiveLeaderBoard.h"
#include "minigame/Panels.h"

namespace GridMerge {

// Puts an item first in the queue: for stars, or else for an advert or a ticket.
class JokerShopBtn : public Button {
 public:
  explicit JokerShopBtn(const StarOffer& offer) : Button("yellow"), offer(offer) {}
  void OnCreate() override;
  void HandleState(const OpsDataManager& data);

 private:
  void OnBtnClick();

  const StarOffer offer;
  bool isLocked = false, isForStars = false;
  Ref<ModelView> _icon_Img;
  Ref<Text> _cost_Label;
};

// How far it is to the next chest.
class RewardWidgets : public Surface {
 public:
  RewardWidgets() : Surface(Theme::Get("panel"), 40) {}
  void OnCreate() override;
  void Set(const OpsDataManager& data);

 private:
  Ref<Text> _score_Label, _stage_Label;
  Ref<Gauge> _fill_Img;
  Ref<Image> chest;
  int shownStage = -1;
};

// What stands around the board during a run.
class GamePanel : public Panel {
 public:
  void Open() override;
  // Puts everything above and below the board, or at its sides in a wide window.
  void Measure() override;
  // Shows the run's numbers as they are now, and celebrates those that have grown.
  void ShowNumbers(const OpsDataManager& data);

 protected:
  void Build() override;

 private:
  void UpdateButtons();
  void PlayStarAnimation();
  // Lets the points of a drop rise beside the score.
  void ShowGain(int points);

  Ref<Button> back;
  Ref<Surface> scorePlate;
  Ref<Text> _score_Lable, _bestScore_Label, starTxt, gain;
  Ref<Surface> _starContainer;
  Ref<Widget> _starBtnHadler;
  std::vector<Ref<JokerShopBtn>> buttons;
  Ref<RewardWidgets> _rewardWidgets;
  Ref<LiveLeaderBoard> _liveLeaderBoard;
  int shownScore = 0, shownStars = 0, gained = 0;
};

}  // namespace GridMerge
