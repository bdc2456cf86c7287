#pragma once

#include "core/Singleton.h"
#include "names/GameUpgradeCostSource.h"
#include "sponsored/DeduzuApi.h"
#include "sponsored/DeduzuGameState.h"
#include "sponsored/DeduzuRules.h"

class MissionPanel_ChestAnimation;

// When a mission chest is opened, a chapter ends or a VIP's order is claimed, a card of the partner Deduzu may lie
// beside it. It is asked for a little ahead, and gives nothing within the game. DeduzuRules says how often it
// may come, DeduzuGameState when it must keep off the screen. It outlives scenes.
class DeduzuManager : public Singleton<DeduzuManager> {
 public:
  // Called for each town, as the settings may have changed.
  static void Boot();
  void OnCreate() override;
  void OnFrame() override;

  // For developers: shows a card for trying out. From then on all cards are such ones, until DebugCancelJob() ends
  // that: the partner is neither asked nor told, and no rule holds them back.
  void DebugTrigger(DeduzuPlacement placement);
  void DebugCancelJob();
  // The state of settings, cooldowns and requests, a line each.
  std::string DebugStatus() const;
  // Forgets which cards were shown and when.
  void ResetHistory();

 private:
  enum class OfferState { Requesting, Ready, Failed };
  // One request, on its way or answered.
  struct Prefetch {
    std::string key;
    DeduzuContext ctx;
    OfferState state = OfferState::Requesting;
    std::shared_ptr<DeduzuResult> result = std::make_shared<DeduzuResult>();
    // Set while a moment waits for the answer: called when that is there.
    std::function<void()> onSettled;
  };
  using PrefetchRef = std::shared_ptr<Prefetch>;
  struct Showing {
    DeduzuContext ctx;
    std::shared_ptr<const DeduzuOffer> offer;
    double since = 0;
  };

  // What the game tells.
  void ListenToTown();
  void OnMissionCompleted();
  void AttachToMissionChest(const Ref<MissionPanel_ChestAnimation>& chest);
  void OnChestClosed(const std::string& key);
  void OnHubOrderClaimed(const std::string& hub, GameUpgradeCostSource paidBy);
  void SetVipOrder(const std::string& hub, bool isVip);

  const char* BaseBlock(DeduzuPlacement placement) const;
  PrefetchRef Find(const std::string& key) const;
  // Like Find(), but without offers that are too old, and without failures after which another try may do better.
  PrefetchRef FindUsable(const std::string& key) const;
  void PrefetchFor(DeduzuContext ctx);
  PrefetchRef StartRequest(const DeduzuContext& ctx);
  Routine RequestOffer(PrefetchRef prefetch);
  DeduzuApi::Request MakeRequest(DeduzuPlacement placement);

  void AtMoment(const DeduzuContext& ctx, bool withChest);
  DeduzuDecision Decide(const DeduzuContext& ctx);
  // Whether a card may still come at this moment.
  bool TryMoment(DeduzuContext ctx, bool withChest);
  void Deliver(const PrefetchRef& prefetch, bool withChest, double deadline);
  Routine ShowWhenSafe(PrefetchRef prefetch, bool withChest, double deadline);
  void Show(const DeduzuContext& ctx, std::shared_ptr<const DeduzuOffer> offer, bool withChest);
  void ShowCard();
  static std::shared_ptr<DeduzuOffer> TestOffer();
  void Send(const std::string& event, const DeduzuContext& ctx, const std::string& detail = {},
            const boost::json::object& extra = {}) const;

  Ref<DeduzuGameState> game;
  DeduzuState state;
  std::map<std::string, PrefetchRef> prefetches;
  // Placements that the service has refused since the game began.
  std::set<DeduzuPlacement> disabledThisLaunch;
  std::map<std::string, double> lastClaim;
  std::optional<Showing> showing;
  // The mission chest on the screen, and when it was opened.
  std::string openChestKey;
  double openChestTap = -999;
  bool isTrial = false;
  // The next pack for a trial: a number that no chapter has.
  int debugPack = 900;
};
