#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Enum.h"

// What prices are paid in.
ENUM(Currency, Money, Gems, BizCash, MoonStone)

ENUM(CurrencyOperation, Add, Deduct, SetValue)

// Where cash comes from or goes to.
ENUM(GameCurrencyChangeId, None, CitizenEarning, P4_Building, P4_SepRecycling, P4_SolarPanelFactory, P4_CargoStation,
     P4_DumpYard, P4_SolarFarm, P3_New_Town_HUB, P3_ConversionFactory, P3_RecyclingWarehouse, P2_Separation,
     P2_Recycling, P2_WaterMunicipality, P2_Composter, P2_FertilizerHub, P2_Farmland, P2_FarmWareHouse,
     P2_FarmerMarketHub, TruckDepot, OldTown, DumpYard, Incinerator, PowerPlant, TrashHub, Municipality, Monument,
     Mysterious, Offline, Store, Distraction, Unlock, FTUE, Debug, Chase, Mission, GenericOffer)

// One change of the player's cash.
struct GameCurrencyChangeArgs {
  std::string triggerId;
  IdleCurrency amount;
  CurrencyOperation operation = CurrencyOperation::Add;

  static GameCurrencyChangeArgs GetNewArgs(GameCurrencyChangeId id, IdleCurrency amount, CurrencyOperation operation) {
    return {EnumName(id), amount, operation};
  }
  static GameCurrencyChangeArgs GetNewArgs(std::string id, IdleCurrency amount, CurrencyOperation operation) {
    return {std::move(id), amount, operation};
  }
};
