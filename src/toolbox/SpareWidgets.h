#pragma once

#include "widgets/WindowFrame.h"

struct BannerStateInfoArgs;

// Puts the parts of a row or column in order, whoever adds them and when: the lowest first.
//   row->Add<PriorityHandler>();
//   offer->Add<StackPriority>(3);
class PriorityHandler : public Component {
 public:
  void UpdatePriority();
};

class StackPriority : public Component {
 public:
  explicit StackPriority(int priority = -1) : priority(priority) {}
  void OnEnable() override { CallUpdatePriority(); }
  void UpdatePriorityValue(int next);
  int GetPriority() const { return priority; }

 private:
  void CallUpdatePriority();
  int priority;
};

// What a view does when its state changes, by the state's name: a button turns grey at "NotEnoughGems".
class StateChangeUtility {
 public:
  // One state may have several effects.
  void Add(std::string title, std::function<void()> effect) {
    stateEffectInfo.emplace_back(std::move(title), std::move(effect));
  }
  // Does nothing while the state stays the same.
  void DoEffect(const std::string& elementStatus);

 private:
  std::vector<std::pair<std::string, std::function<void()>>> stateEffectInfo;
  std::string previousState;
};

// A bar that also says how full it is.
class ProgressBarToText : public Widget {
 public:
  void OnCreate() override;
  void SetProgress(float part);

 private:
  Ref<Gauge> slider;
  Ref<Text> text;
};

// Shows one thing exactly while another is shown.
class StoreButtonHideHack : public Component {
 public:
  StoreButtonHideHack(Ref<Object> source, Ref<Object> destination) : source(source), destination(destination) {}
  void OnFrame() override;

 private:
  const Ref<Object> source, destination;
};

// Makes room while a banner advert is on the screen.
class AbstractBannerAdComponent : public Component {
 public:
  void OnCreate() override;
  void OnEnable() override { BannerRefresh(); }
  // Asks the game whether there is a banner, and makes room for it or takes the room back.
  void BannerRefresh();

 protected:
  virtual void SetRectAsPerBanner(const BannerStateInfoArgs& args) = 0;
};

// Makes room by moving up or down.
class BannerAdComponent : public AbstractBannerAdComponent {
 public:
  BannerAdComponent(float y_Position_BannerAdAvailable, float y_Position_NoAd)
      : y_Position_BannerAdAvailable(y_Position_BannerAdAvailable), y_Position_NoAd(y_Position_NoAd) {}

 protected:
  void SetRectAsPerBanner(const BannerStateInfoArgs& args) override;

 private:
  const float y_Position_BannerAdAvailable, y_Position_NoAd;
};

// Shows something only while there is a banner, such as its frame.
class BannerAdComponentGameObjectOnOff : public AbstractBannerAdComponent {
 public:
  explicit BannerAdComponentGameObjectOnOff(Ref<Object> bannerObject) : bannerObject(bannerObject) {}

 protected:
  void SetRectAsPerBanner(const BannerStateInfoArgs& args) override;

 private:
  const Ref<Object> bannerObject;
};

// Grows as the camera goes away, so that what hangs over the town stays readable.
class ScaleCanvasWithZoom : public Component {
 public:
  ScaleCanvasWithZoom(float minScale, float maxScale) : minScale(minScale), maxScale(maxScale) {}
  void OnFirstFrame() override { Adjust(); }
  void OnFrame() override { Adjust(); }

 private:
  void Adjust();
  const float minScale, maxScale;
};

// A share in percent that goes by steps.
class Info_UpgradeTabSlider : public InfoRow {
 public:
  Info_UpgradeTabSlider(std::string icon, std::string title, int stepAmount = 2);
  void OnCreate() override;
  void Set(float percent);
  float Get() const { return slider->Get(); }
  // The player moved it, and it stands on a step.
  Event<float> onChanged;

 private:
  void ShowValue();
  int stepAmount;
  Ref<Slider> slider;
  Ref<Text> sliderValue;
};
