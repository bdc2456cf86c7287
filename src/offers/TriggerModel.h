#pragma once

#include "engine/Component.h"
#include "offers/OfferConfig.h"
#include "offers/Saveable.h"

namespace Offers {

class OfferModel;

struct TriggerSave {
  // Seconds since 1970; 0 before the first time.
  double lastTriggerTime = 0;
  FIELDS(lastTriggerTime)
};

// A moment of the game: when it comes, and its cooldown is over, its funnels hear of it.
class TriggerModel : public Component, public Saveable<TriggerSave> {
 public:
  explicit TriggerModel(ConfigTrigger config);
  const std::string& ID() const { return config.triggerId; }
  const std::vector<std::string>& Arguments() const { return config.arguments; }
  void Fire();

 private:
  Routine WithDelay();
  const ConfigTrigger config;
  const double cooldown;
};

struct FunnelSave {
  std::string activationTriggerId;
  double activationDate = 0;
  // The same date, but it stays when the calendar is turned: it tells offers which activation this is.
  double round = 0;
  FIELDS(activationTriggerId, activationDate, round)
};

// Lays its offers out one after the other, each with its time and the rest after it. It may begin again when the last
// one is over.
class FunnelModel : public Component, public Saveable<FunnelSave> {
 public:
  explicit FunnelModel(ConfigFunnel config) : Saveable("Funnel." + config.funnelId), config(std::move(config)) {}
  void OnCreate() override;
  const std::string& ID() const { return config.funnelId; }
  const std::string& ActivationTriggerId() const { return save.activationTriggerId; }
  bool CanActivate() const;
  void OnTriggerFired(const std::string& triggerId);
  // Moves its dates by so many seconds, as the calendar was turned.
  void Move(double seconds);

 private:
  // The claimed offer drops out, and the next one begins at once.
  void OfferModel_OnFullyClaimed(const OfferModel& claimed);
  double EntireDuration() const;
  bool WasMissed() const;
  void LayOut();
  void LayOutAnew();

  const ConfigFunnel config;
  std::vector<Ref<OfferModel>> offers;
};

}  // namespace Offers
