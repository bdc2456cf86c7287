#pragma once

#include "economy/IdleCurrency.h"

// What offers can give, each kind under the name that their texts use: "cash", "diamonds". The game registers them.
class IRewardAction {
 public:
  // As the texts say, such as {"500"}.
  using Arguments = std::vector<std::string>;

  virtual ~IRewardAction() = default;
  // Under which name analytics sum up what it's worth; empty for what has no amount.
  virtual std::string AnalyticalPropertyKey() const { return ""; }
  // Throws for arguments that make no sense, before anything is given.
  virtual void Grant(const Arguments& arguments) const = 0;
  virtual IdleCurrency GetValue(const Arguments& /*arguments*/) const { return 0; }
  // The same without giving anything: texts are checked when they are read.
  virtual void Check(const Arguments& arguments) const { GetValue(arguments); }
};

// The way to the offers for all others.
struct GenericOffers {
  static void SetRewardType(const std::string& id, std::shared_ptr<const IRewardAction> action);
  // Null for an unknown one.
  static const IRewardAction* TryGetRewardAction(const std::string& id);

  struct Sprite {
    // In content/icons.
    std::string icon;
    float scale = 1;
  };
  static void SetSprite(const std::string& id, Sprite sprite);
  static std::optional<Sprite> TryGetSprite(const std::string& id);

  // What the offers' texts say besides about a trigger point; false for one without offers.
  static bool TryGetTriggerArguments(const std::string& triggerId, std::vector<std::string>& arguments);
};
