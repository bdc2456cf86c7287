#pragma once

#include "engine/Record.h"

// By this, remote settings tell players apart. Nothing in it says who the player is.
struct CalculateRCSegmentationData {
  struct UserAttributes {
    // The chapter, and how many missions are done in it and in all.
    int prestige = 0, mission = 0, mission_sequence = 0;
    // Midnights since the first start, and since something was bought.
    int dsi = 0, dslp = 0;
    int purchases_last14d = 0, purchases_lifetime = 0;
    // In dollars.
    double avg_last3purchases = 0;
    // Which of these buildings were made unlimited for real money.
    bool asst_dump = false, asst_power = false, asst_composter = false, asst_scrap = false, asst_solar = false;
    FIELDS(prestige, mission, mission_sequence, dsi, dslp, purchases_last14d, purchases_lifetime, avg_last3purchases,
           asst_dump, asst_power, asst_composter, asst_scrap, asst_solar)
  };
  static UserAttributes CalculateUserAttributes();
};
