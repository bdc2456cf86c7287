#pragma once

#include "offers/GenericOffers.h"

// What offers can give, in six kinds; what makes each one different stands in the table in OfferRewards.cpp.

// Money, and what is counted like it.
class AmountReward : public IRewardAction {
 public:
  std::string AnalyticalPropertyKey() const override { return key; }
  void Grant(const Arguments& arguments) const override { give(GetValue(arguments)); }
  IdleCurrency GetValue(const Arguments& arguments) const override { return read(arguments); }
  void Check(const Arguments& arguments) const override;

 protected:
  using Read = IdleCurrency (*)(const Arguments&);
  using Give = void (*)(IdleCurrency);
  AmountReward(const char* key, Read read, Give give) : key(key), read(read), give(give) {}

 private:
  const char* const key;
  const Read read;
  const Give give;
};

// More room or power for good, in whole numbers.
class CapacityReward : public IRewardAction {
 public:
  void Grant(const Arguments& arguments) const override;
  void Check(const Arguments& arguments) const override;

 protected:
  using Add = void (*)(int);
  explicit CapacityReward(Add add) : add(add) {}

 private:
  const Add add;
};

// Room without end.
class UnlimitedReward : public IRewardAction {
 public:
  void Grant(const Arguments&) const override { switchOn(); }

 protected:
  explicit UnlimitedReward(void (*switchOn)()) : switchOn(switchOn) {}

 private:
  void (*const switchOn)();
};

// More of a currency for a while: see Mults.
class RateReward : public IRewardAction {
 public:
  void Grant(const Arguments& arguments) const override;
  void Check(const Arguments& arguments) const override;

 protected:
  explicit RateReward(const char* id) : id(id) {}

 private:
  const char* const id;
};

// Speed for good, on top of the levels.
class BoostReward : public IRewardAction {
 public:
  void Grant(const Arguments& arguments) const override;
  void Check(const Arguments& arguments) const override;

 protected:
  using Add = void (*)(float);
  explicit BoostReward(Add add) : add(add) {}

 private:
  const Add add;
};

// Nobody has work for them yet, so no offer may sell them.
class AssistantReward : public IRewardAction {
 public:
  void Grant(const Arguments& arguments) const override { Check(arguments); }
  void Check(const Arguments& arguments) const override;
};

// Views tell these by their classes.
struct CashReward : AmountReward {
  CashReward();
};
struct BizcashReward : AmountReward {
  BizcashReward();
};
struct DiamondsReward : AmountReward {
  DiamondsReward();
};
struct AdTicketReward : AmountReward {
  AdTicketReward();
};
// So many seconds of what the town earns.
struct ScaledCashReward : AmountReward {
  ScaledCashReward();
};

struct ExtraDumpYardCapacityReward : CapacityReward {
  ExtraDumpYardCapacityReward();
};
struct ExtraPowerPlantCapacityReward : CapacityReward {
  ExtraPowerPlantCapacityReward();
};
struct ExtraComposterCapacityReward : CapacityReward {
  ExtraComposterCapacityReward();
};

struct UnlimitedDumpYardCapacityReward : UnlimitedReward {
  UnlimitedDumpYardCapacityReward();
};
struct UnlimitedPowerPlantCapacityReward : UnlimitedReward {
  UnlimitedPowerPlantCapacityReward();
};
struct UnlimitedComposterCapacityReward : UnlimitedReward {
  UnlimitedComposterCapacityReward();
};

struct CashRateReward : RateReward {
  CashRateReward() : RateReward("cash") {}
};
struct BizCashRateReward : RateReward {
  BizCashRateReward() : RateReward("bizcash") {}
};
struct DiamondRateReward : RateReward {
  DiamondRateReward() : RateReward("gems") {}
};
struct TrashRateReward : RateReward {
  TrashRateReward() : RateReward("trash") {}
};

struct CleanersBoostSpeedReward : BoostReward {
  CleanersBoostSpeedReward();
};
struct HelicopterBoostSpeedReward : BoostReward {
  HelicopterBoostSpeedReward();
};
struct TrashTrucksBoostSpeedReward : BoostReward {
  TrashTrucksBoostSpeedReward();
};
struct SeparateTrucksBoostSpeedReward : BoostReward {
  SeparateTrucksBoostSpeedReward();
};

struct AllAssistantReward : AssistantReward {};
struct ComposterAssistantReward : AssistantReward {};
struct DumpyardAssistantReward : AssistantReward {};
struct PowerplantAssistantReward : AssistantReward {};

// Under the names that texts use.
void RegisterOfferRewards();
