#pragma once

#include "progression/PrestigeHandler.h"
#include "store/StoreLogicAndController.h"
#include "widgets/SpendButton.h"

// Sells one of the things that are bought once and for all, wherever it stands.
struct IapBuyButton : Button {
  explicit IapBuyButton(SpecialIap iapIndex) : Button("yellow"), iapIndex(iapIndex) {}
  void OnCreate() override {
    const Ref<StoreLogicAndController> store = StoreLogicAndController::Instance();
    AddLabel(store->Special(iapIndex).defaultPrice(), 38, Theme::Get("text"));
    onClick.Add(this, [store, index = iapIndex] { store->DoIap(index); });
  }
  const SpecialIap iapIndex;
};

// Says what is in a chest while that is shut: for five seconds, or until it's tapped.
class ChestInfoView : public Button {
 public:
  // A chest, with what it holds in each chapter.
  struct Chest {
    Ref<Button> button;
    Vec2 position;
    std::array<std::string, 4> texts;
  };
  explicit ChestInfoView(std::vector<Chest> chests) : Button("row"), chests(std::move(chests)) {}
  void OnCreate() override {
    chestRewardText = AddLabel("", 32, Theme::Get("text"));
    onClick.Add(this, [this] { Hide(); });
    for (size_t i = 0; i < chests.size(); ++i) chests[i].button->onClick.Add(this, [this, i] { Display(i); });
    Hide();
  }
  void Display(size_t index) {
    At({0.5f, 0.5f}, chests[index].position, {420, 120});
    chestRewardText->Set(GetText(index));
    Show();
    hiding.Stop();
    hiding = After(Clock::Real, 5, [this] { Hide(); });
  }
  // Empty for a chest that there isn't.
  std::string GetText(size_t index) const {
    return index < chests.size() ? chests[index].texts[size_t(PrestigeHandler::CurrentPrestigeLevel())] : "";
  }

 private:
  const std::vector<Chest> chests;
  Ref<Text> chestRewardText;
  Tween hiding;
};

// An RvTicketButtonController with an advert that pays however it is closed.
class InterstitialTicketButtonController : public RvTicketButtonController {
 public:
  using RvTicketButtonController::RvTicketButtonController;

 protected:
  void AdSDKCall() override {
    AdsManager::Instance()->onInterstitialRewardDone = Reward();
    AdsManager::Instance()->DisplayInterstitial(analyticsPlacement);
  }
};
