#pragma once

#include "core/Singleton.h"
#include "engine/Sound.h"
#include "minigame/OpsDataManager.h"

namespace GridMerge {

// Adverts on the board. A ticket is used instead if the player has one.
class OpsAdManager : public SingletonBaseController<OpsAdManager> {
 public:
  void OnCreate() override;
  // onFail is called when the player closes the advert early, and when there is none.
  void ShowRewardedAd(std::function<void()> onSuccess, std::function<void()> onFail, const std::string& eventName);
  static bool IsAdAvailable();
};

// What the board sounds and feels like. Its sounds come and go with it.
class OpsSoundManager : public SingletonBaseController<OpsSoundManager> {
 public:
  void OnCreate() override;
  // An item lands.
  void PlayGoToNodeSfx();
  // The longer the chain of merges, the higher the sound.
  void PlayMergeSfx(int combo);
  void PlayChestRewardSfx();
  void PlayAchievementSfx();
  void PlayStarSfx();
  void PlayGameover();
  void MediumHapticTouch() const;

 private:
  void Play(const Ref<Sound>& sound) const;

  SettingData settings;
  std::array<Ref<Sound>, 5> _mergeSfx;
  Ref<Sound> _gotoGridNodeSfx, _startPlay, _gameOver;
};

// What analytics are told about a visit to the board.
class OpsAnalyticsManager {
 public:
  static void LogEvent(const std::string& EventName);
  static void LogRvEvent(const std::string& EventName);
  void Trigger_LiveOps_Start_Event();
  void Trigger_LiveOps_End_Event() const { Trigger("end"); }
  void Trigger_LiveOps_Left_Event() const { Trigger("left"); }

 private:
  void Trigger(const char* how) const;
  // In minutes of play.
  int liveOpsStartTime = 0;
};

}  // namespace GridMerge
