#include "offers/OfferRewards.h"

#include "economy/DataStructure.h"
#include "economy/GlobalMultiplier.h"
#include "economy/Mults.h"
#include "engine/NumberMarks.h"
#include "farm/ComposterLogicController.h"
#include "municipality/MunicipalityManager.h"
#include "plants/Data_PowerPlant.h"
#include "plants/Data_Separation.h"
#include "store/StoreLogicAndController.h"
#include "town/Data_DumpYard.h"
#include "town/DumpYard.h"
#include "traffic/NewTruckHandler.h"
#include "widgets/Earn.h"

static const std::string& First(const IRewardAction::Arguments& arguments) {
  if (arguments.empty()) throw std::invalid_argument("it doesn't say how much");
  return arguments[0];
}

static int Whole(const IRewardAction::Arguments& arguments) {
  const double number = ParsePlain(First(arguments));
  if (number != std::floor(number) || std::abs(number) > std::numeric_limits<int>::max())
    throw std::invalid_argument(fmt::format("\"{}\" is no whole number", arguments[0]));
  return int(number);
}

// "500", or 2000 as "2,3".
static IdleCurrency Amount(const IRewardAction::Arguments& arguments) {
  IdleCurrency amount;
  amount.SetValueFromString(First(arguments));
  return amount;
}

// Nobody may be offered what takes something away.
static void CheckGain(bool isGain) {
  if (!isGain) throw std::invalid_argument("it gives nothing");
}

void AmountReward::Check(const Arguments& arguments) const { CheckGain(read(arguments) > 0); }
void CapacityReward::Grant(const Arguments& arguments) const { add(Whole(arguments)); }
void CapacityReward::Check(const Arguments& arguments) const { CheckGain(Whole(arguments) > 0); }
void BoostReward::Grant(const Arguments& arguments) const { add(float(ParsePlain(First(arguments)))); }
void BoostReward::Check(const Arguments& arguments) const { CheckGain(ParsePlain(First(arguments)) > 0); }
void RateReward::Check(const Arguments& arguments) const { Mults::Check(arguments); }
void RateReward::Grant(const Arguments& arguments) const {
  Mults::Add(id, arguments);
  if (const Ref<GlobalMultiplier> shown = GlobalMultiplier::Instance()) shown->UpdateMultiplier();
}
void AssistantReward::Check(const Arguments&) const { throw std::invalid_argument("nobody has work for assistants"); }

// A building that comes later has no such line yet.
static void Raise(UpgradeLine& line, double more) {
  if (!line.GetRules().value) throw std::logic_error("the building isn't there yet");
  line.AddExtra(more);
}

template <Currency currency>
static void Award(IdleCurrency amount) {
  Award(currency, amount, GameCurrencyChangeId::GenericOffer);
}

CashReward::CashReward() : AmountReward("soft_A_v", Amount, Award<Currency::Money>) {}
BizcashReward::BizcashReward() : AmountReward("soft_B", Amount, Award<Currency::BizCash>) {}
DiamondsReward::DiamondsReward() : AmountReward("hc", Amount, Award<Currency::Gems>) {}
AdTicketReward::AdTicketReward()
    : AmountReward(
          "soft_C", [](const Arguments& arguments) { return IdleCurrency(Whole(arguments)); },
          [](IdleCurrency tickets) { DataStructure::Instance()->AddTicket(int(tickets)); }) {}
ScaledCashReward::ScaledCashReward()
    : AmountReward(
          "soft_A_v",
          [](const Arguments& arguments) {
            return StoreLogicAndController::Instance()->GetTimerTravelReward(Whole(arguments));
          },
          Award<Currency::Money>) {}

ExtraDumpYardCapacityReward::ExtraDumpYardCapacityReward()
    : CapacityReward([](int tons) {
        Raise(Data_DumpYard::Instance()->currentDumpyardData.capacity, tons);
        DumpYard::Instance()->Refresh();
      }) {}
ExtraPowerPlantCapacityReward::ExtraPowerPlantCapacityReward()
    : CapacityReward([](int megawatts) { Data_PowerPlant::Instance()->AddExtraCapacityFromReward(float(megawatts)); }) {
}
ExtraComposterCapacityReward::ExtraComposterCapacityReward()
    : CapacityReward([](int bags) { ComposterLogicController::Instance()->AddExtraCapacityFromReward(bags); }) {}

UnlimitedDumpYardCapacityReward::UnlimitedDumpYardCapacityReward()
    : UnlimitedReward([] { StoreLogicAndController::Instance()->SwitchOn(SPECIAL_IAP_DUMP_YARD_UNLIMITED_CAPACITY); }) {
}
UnlimitedPowerPlantCapacityReward::UnlimitedPowerPlantCapacityReward()
    : UnlimitedReward([] { StoreLogicAndController::Instance()->SwitchOn(SPECIAL_IAP_POWER_PLANT_FULL_PRODUCTION); }) {}
UnlimitedComposterCapacityReward::UnlimitedComposterCapacityReward()
    : UnlimitedReward([] { StoreLogicAndController::Instance()->SwitchOn(SPECIAL_IAP_COMPOSTER_UNLIMITED_CAPACITY); }) {
}

CleanersBoostSpeedReward::CleanersBoostSpeedReward()
    : BoostReward([](float more) { Raise(MunicipalityManager::Instance()->dataToSave.human.speed, more); }) {}
HelicopterBoostSpeedReward::HelicopterBoostSpeedReward()
    : BoostReward([](float more) { Raise(MunicipalityManager::Instance()->dataToSave.heli.speed, more); }) {}
TrashTrucksBoostSpeedReward::TrashTrucksBoostSpeedReward()
    : BoostReward([](float more) { NewTruckHandler::Instance()->truckSpeedData.AddExtraSpeed(more); }) {}
SeparateTrucksBoostSpeedReward::SeparateTrucksBoostSpeedReward()
    : BoostReward([](float more) { Raise(Data_Separation::Instance()->currentSepa_data.truckSpeed, more); }) {}

template <class... Reward>
static void Register(std::initializer_list<const char*> names) {
  const char* const* name = names.begin();
  (GenericOffers::SetRewardType(*name++, std::make_shared<Reward>()), ...);
}

void RegisterOfferRewards() {
  Register<CashReward, BizcashReward, DiamondsReward, AdTicketReward, AdTicketReward, ScaledCashReward>(
      {"cash", "bizcash", "diamonds", "ad-ticket", "ad-tickets", "scaled-cash"});
  Register<ExtraDumpYardCapacityReward, ExtraPowerPlantCapacityReward, ExtraComposterCapacityReward>(
      {"dump-yard", "power-plant", "composter"});
  Register<UnlimitedDumpYardCapacityReward, UnlimitedPowerPlantCapacityReward, UnlimitedComposterCapacityReward>(
      {"unlimited-dump-yard", "unlimited-power-plant", "unlimited-composter"});
  Register<CashRateReward, BizCashRateReward, DiamondRateReward, TrashRateReward>(
      {"cash-rate", "bizcash-rate", "diamond-rate", "trash-rate"});
  Register<CleanersBoostSpeedReward, TrashTrucksBoostSpeedReward, SeparateTrucksBoostSpeedReward,
           HelicopterBoostSpeedReward>(
      {"cleaners-boost", "trash-trucks-boost", "separate-trucks-boost", "helicopters-boost"});
  Register<AllAssistantReward, ComposterAssistantReward, DumpyardAssistantReward, PowerplantAssistantReward>(
      {"all-assistant", "composter-assistant", "dumpyard-assistant", "powerplant-assistant"});
}
