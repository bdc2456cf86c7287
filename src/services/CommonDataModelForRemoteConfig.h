#pragma once

#include "economy/IdleCurrency.h"
#include "engine/Record.h"
#include "save/DateTime.h"

// What is known about the player when the game asks for its remote settings.
class CommonDataModelForRemoteConfig {
 public:
  struct Data {
    int prestigeLevel = 0;
    bool isUserPaying = false;
    int missionInCurrentPrestige = 0, missionInSequence = 0;
    std::optional<IdleCurrency> avg3daysSpent;
    std::optional<DateTime> installDate;
    std::string installVersion;
    // When something was bought last, in the player's time.
    std::string last_purchase;
    // All that was ever bought for real money.
    struct PurchaseMeta {
      std::string productId, localId;
      double priceInUSD = 0, priceInLocal = 0;
      std::string purchaseDate, purchaseDateUTC;
      bool isNonConsumable = false;
      FIELDS(productId, localId, priceInUSD, priceInLocal, purchaseDate, purchaseDateUTC, isNonConsumable)
    };
    std::vector<PurchaseMeta> purchaseMetaList;
    FIELDS(prestigeLevel, isUserPaying, missionInCurrentPrestige, missionInSequence, avg3daysSpent, installDate,
           installVersion, last_purchase, purchaseMetaList)
  };

  CommonDataModelForRemoteConfig();
  void SaveData() const;

  Data data;
};
