/*
 * Holds one table of storage keys that is expanded with different macros: here into a string
 * constant for each key, in PlayerPrefsHandler.cpp into a list of keys to wipe and one of keys to
 * keep. The struct's methods erase progress in two ways. Keys stored under their plain text go by
 * the wiped list, whereas keys with a number added, such as "housing_stage3", match no entry and
 * are deleted by methods of their own. A new key needs an entry of the right kind, and a numbered
 * deletion if its text is only part of what is stored.
 */
#pragma once

// Every key under which the areas of the game share stored values, each with its text where that differs from its name.
// A new beginning and the last chapter's switch end the WIPED ones; the KEPT ones outlive everything.
// clang-format off
#define STORAGE_KEYS(KEPT, WIPED)                                                                                      \
  WIPED(totalTonTrashCollected) WIPED(mf_gamecurrency) WIPED(mf_gems) WIPED(FTUE_CurrentLevel)                         \
  WIPED(Municipality_FTUE_CurrentLevel) WIPED(Dumpyard_FTUE_CurrentLevel) WIPED(Incinerator_FTUE_CurrentLevel)         \
  WIPED(DriverWakeUp_FTUE_CurrentLevel) WIPED(Vormlake_FTUE) WIPED(MunicipalityVormlake_FTUE)                          \
  WIPED(DumpyardVormlake_FTUE) WIPED(isIncineratoUnlockFTUEDone) WIPED(IncineratorVormlake_FTUE)                       \
  WIPED(isDriverWakeUpFTUEDone) WIPED(IsIntroScene) WIPED(DumpCurrentLevel_Capacity)                                   \
  WIPED(DumpCurrentLevel_Earning) WIPED(DumpYard_CurrentLevel) WIPED(DumpYard_Expand)                                  \
  KEPT(DumpYardCurrentLevel_Expand_With_RV) KEPT(DumpYardCurrentLevel_Expand_With_RV_v2)                               \
  WIPED(IncineratorCurrentLevel_ProcessingSpeed) WIPED(IncineratorCurrent_TruckSpeed)                                  \
  WIPED(IncineratorCurrentLevel_Capacity) WIPED(IncineratorCurrentLevel_Earning)                                       \
  WIPED(IncineratorCurrentLevel_TruckCapacity) WIPED(incinerator_unlock) WIPED(incinerator_15min_reamintime)           \
  KEPT(incinerator_PermanantHire) WIPED(SeparationCurrentLevel_Capacity) WIPED(SeparationCurrentLevel_Earning)         \
  WIPED(RecyclingCurrentLevel_Capacity) WIPED(RecyclingCurrentLevel_Earning) WIPED(IsDoneTapTutotrashPile)             \
  WIPED(IsDoneTapTutotrashBin) WIPED(IsDoneTapTutoDumpyard) WIPED(IsDoneTapTutoMunicipality)                           \
  WIPED(IsDoneTapTutoIncinerator) WIPED(IsDoneTapTutoSeparation) WIPED(IsDoneTapTutoRecycle) KEPT(Haptic)              \
  KEPT(Sound) KEPT(music) WIPED(incomeToCollect) WIPED(recycleProcessing_CurrentLevel)                                 \
  WIPED(recycleEarning_CurrentLevel) WIPED(recycleTruckCapacity_CurrentLevel)                                          \
  WIPED(separationProcessing_CurrentLevel) WIPED(sepaEarning_CurrentLevel) WIPED(sepaTruckCapacity_CurrentLevel)       \
  KEPT(sepaTruckExtraSpeed) WIPED(TotalDumpCollected) WIPED(IsDumpYardUnlock) WIPED(first_open)                        \
  WIPED(currntmission) WIPED(SkippedMission) WIPED(HumanDataToSave) KEPT(MunicipalityTrashPatch)                       \
  WIPED(CurretPrestigeLevel) WIPED(PrestigeCloudAnim1) WIPED(IsReadyToPrestige) WIPED(CurrentTrashPile)                \
  WIPED(TruckData1) WIPED(TruckData2) WIPED(TruckData3) WIPED(TruckData4) WIPED(Drone)                                 \
  WIPED(TrashHub_FTUE_CurrentLevel) KEPT(FarmHub_FTUE_CurrentLevel) KEPT(_active) KEPT(_completed) KEPT(_collected)    \
  KEPT(_missionCurValue) KEPT(_missionData) KEPT(TotalTruckLoaded_) KEPT(IsStarted_) KEPT(IsCompleted_)                \
  KEPT(TruckExtraSpeed) WIPED(PP_PowerPlantDataToSave) KEPT(PP_PowerPlant_unlock) KEPT(isPowerPlantFTUEDone)           \
  WIPED(currentPowerPlantTutorial) WIPED(isPrestige_2_FTUEDone) WIPED(currentPrestigeTutorial)                         \
  WIPED(IsSeparationUnlock) WIPED(IsRecyclingUnlock) KEPT(isMission_FTUEDone) KEPT(isMissionPart2_FTUEDone)            \
  KEPT(currentMissionFTUETutorial) KEPT(currentMissionFTUETutorialPart_2) WIPED(ConvertionFactoryData)                 \
  KEPT(Separation_PermanantHire) KEPT(isComposter_FTUEDone) KEPT(isFarmHUB_FTUEDone) KEPT(isFarmLand_FTUEDone)         \
  KEPT(isFarmLandPriority_FTUEDone) WIPED(composterProcessing_CurrentLevel) WIPED(composterEarning_CurrentLevel)       \
  WIPED(composterCapacity_CurrentLevel) KEPT(ComposterGemCapacity) KEPT(ComposterGemCapacityLevel)                     \
  WIPED(ComposterScrapdealTimer) WIPED(ComposterScrapdealCount) WIPED(FarmlandDataToSave)                              \
  WIPED(warehouseDataToSave) WIPED(TrashHUB_CompletedOrder) WIPED(FarmHUb_CompletedOrder)                              \
  WIPED(FarmerMarket_CompletedOrder) WIPED(NewTown_CompletedOrder) WIPED(TrashHUB_OrderStatus)                         \
  KEPT(ManagerButtonFTUE) KEPT(ManagerCardFTUE) WIPED(WaterMunicipality) WIPED(GameQuitTime)                           \
  KEPT(GameQuitTimeUtcTicks) KEPT(GameQuitElapsedRealtime) KEPT(GameQuitBootCount)                                     \
  KEPT(STORE_DUMPYARD_IAP_PURCHASED) KEPT(STORE_COMPOSTER_IAP_PURCHASED) KEPT(STORE_MEGA_COMBO_PACK_IAP_PURCHASED)     \
  KEPT(STORE_REMOVE_ADS_PACK_IAP_PURCHASED) KEPT(STORE_DUMPYARD_2_IAP_PURCHASED)                                       \
  KEPT(STORE_SOLAR_FARM_IAP_PURCHASED) WIPED(TRASH_HUB_BIG_ORDER_IAP) WIPED(FARM_HUB_BIG_ORDER_IAP)                    \
  WIPED(FARMER_MARKET_HUB_BIG_ORDER_IAP) WIPED(NEW_TOWN_HUB_BIG_ORDER_IAP) KEPT(NEW_TOWN_TRASH_HUB_BIG_ORDER_IAP)      \
  KEPT(MissionSkip) WIPED(FARM_HUB_DATA) KEPT(isP4_FTUEDone) KEPT(isP4_Recycle_ry_FTUEDone)                            \
  KEPT(isP4_Solar_Factory_FTUEDone) KEPT(isP4_TollBooth_FTUEDone) KEPT(isP4_AI_ChipFactory_FTUEDone)                   \
  KEPT(P4_NewTownBuilding) KEPT(P4_MayorOffice) KEPT(P4_ScrapYard) KEPT(P4_SepRecycle) KEPT(P4_SolarPanelFactory)      \
  KEPT(P4_SolarFarm) KEPT(P4_CargoStation) KEPT(P4_TollBooth) KEPT(P4_AI_Chip)                                         \
  KEPT(AB_TEST_GROUP_KEY, "ab_test_group_id_key_0987654321")                                                           \
  KEPT(NOTIFICATION_ENABLE, "Packages.LocalNotification.AbstractMobileNotification")                                   \
  KEPT(DumpYardCurrentLevel_Expand, "DumpYradCurrentLevel_Expand")                                                     \
  KEPT(DumpYardExtraCapacity, "DumpYard_ExtraCapacity") WIPED(PP_GAME_RESET, "game_reset")                             \
  WIPED(PP_INTRO_ANIM, "IsIntroScene") WIPED(recycleTruckSpeed_CurrentLevel, "recycleSpeed_CurrentLevel")              \
  WIPED(sepaTruckSpeed_CurrentLevel, "sepaSpeed_CurrentLevel") WIPED(heli, "HousingHeli")                              \
  KEPT(HOUSOING_STAGE, "housing_stage") KEPT(isCleanerFTUEDone, "CleanerFTUE")                                         \
  KEPT(isMichanicDistractionFTUEDone, "MichanicFTUE") KEPT(isFirefighterDistractionFTUEFone, "FireFighterFTUE")        \
  WIPED(isTrashHubUnlockFTUEDone, "TrashHubFTUE") KEPT(moonStoneFTUEKey, "MoonStoneFTUE")                              \
  KEPT(_timer, "_wait_timer") WIPED(PP_CurrentSpeedUpgradeLevel, "CurrentSpeedUpgradeLevel")                           \
  WIPED(PP_IncineratorTruckLimit, "IncineratorTruckLimit") KEPT(allFTUEData, "allFtueData")                            \
  KEPT(PP_SeparationTruckLimit, "SeparationTruckLimit")                                                                \
  WIPED(Separation_15min_reamintime, "separation_15min_reamintime")                                                    \
  KEPT(composterExtraCapacity, "composter_extra_capacity")                                                             \
  WIPED(AvailableBagsInCapacityArea, "Composter_AvailableBagsInCapacityArea")                                          \
  KEPT(isComposteQueue_FTUEDone, "isComposterQueue_FTUEDone")                                                          \
  KEPT(STORE_POWER_PLANT_IAP_PURCHASED, "isPowerFULL_IAP_Purchased")                                                   \
  KEPT(STORE_2x_MANAGER_IAP_PURCHASED, "2xEarningManager")                                                             \
  KEPT(STORE_OFFLINE_MANAGER_IAP_PURCHASED, "OfflineManagerHire")                                                      \
  KEPT(tapAndHoldeTipComplete, "TapAndHoldeTipeComplete")                                                              \
  KEPT(FARM_WAREHOUSE_FTUE_KEY, "IS_FARM_WAREHOUSE_FTUE_DONE")                                                         \
  KEPT(FARMERS_MARKET_FTUE_KEY, "IS_FARMER_MARKET_FTUE_DONE") KEPT(FARMER_MARKET_DATA_KEY, "farmer_market_data")       \
  WIPED(FARMER_WAREHOUSE_KEY, "farmer_warehouse_data")                                                                 \
  KEPT(WATER_MUNICIPALITY_FTUE_KEY, "water_municipality_ftue_data")                                                    \
  WIPED(droneAndHeliTrashCountKey, "droneAndHeliTrashCount") KEPT(PopulationData, "populationData_v1")                 \
  KEPT(monumentKey, "Monument") WIPED(newTownHubData)
// clang-format on

constexpr const char* KeyText(const char* name, const char* text = nullptr) { return text ? text : name; }

// Names the keys and erases progress. Erasing writes no file by itself; the next save does.
struct PlayerPrefsHandler {
// Here #name turns the identifier into text, and __VA_OPT__ adds the comma only when the entry has
// a text of its own. KEY(Haptic) becomes KeyText("Haptic") and yields "Haptic"; KEY(_timer,
// "_wait_timer") yields "_wait_timer". Values are stored under the text, so renaming a constant
// without a text of its own also changes its key, and values saved before are no longer found
// unless the old name is given as the text. KeyText stands outside the struct because a member
// function can't be used in such an initializer while the struct is incomplete.
#define KEY(name, ...) static constexpr const char* name = KeyText(#name __VA_OPT__(, ) __VA_ARGS__);
  // KEY is passed for both kinds, so a constant exists whether its key is kept or wiped, and
  // moving an entry to the other kind changes only the two lists. Two entries can't share a name
  // but may share a text: IsIntroScene and PP_INTRO_ANIM both yield "IsIntroScene". Such entries
  // must be of the same kind, as one WIPED entry is enough to delete the text.
  STORAGE_KEYS(KEY, KEY)
#undef KEY

  // A player who left during the main tutorial begins afresh, but only when nobody can lose anything by it: when no
  // chapter was finished and no pack of missions was ever claimed.
  static bool MayStartAfresh();

  // The table doesn't say in which scope a key lies, so each wiped key is deleted from every scope
  // that the DataSystem lists. A text marked WIPED must therefore not hold anything lasting in
  // another scope. With the table as it stands, "mf_gems" goes and "Haptic" stays. Keys made of a
  // KEPT text and a number, such as "housing_stage3" or "IsStarted_7", stay too; to end those as
  // well, call the methods below.
  static void DeleteAllPlayerPrefs();
  // Whether it is one of the KEPT keys.
  static bool OutlivesChapters(std::string_view key);
  // Works on the persistent scope by fixed ranges: 0 to 999 with "mission_" in front and 0 to 499
  // without it. For mission 12 both "mission_12_wait_timer" and "12_wait_timer" go. Missions with
  // higher numbers would need larger counts in the .cpp. The key "mission_progress.bin" is deleted
  // as well, through MissionExtension.
  static void DeleteAllMissionsProgressData();
  // The stages of the houses up to this one.
  static void Delete_Prestige_Wise_OldTown_Data(int lastHouse);
  // Covers the numbers 0 to 24, as in "IsStarted_0" to "IsStarted_24", for three texts in both the
  // persistent and the old_town scope: 150 deletions. Should higher numbers come into use, the
  // count must grow with them. The texts are KEPT, so DeleteAllPlayerPrefs leaves these keys
  // alone.
  static void DeleteTrashPileTruckData();
  // Also forgets how far the tutorials were.
  static void DeleteAllDataFor_FTUE();

  // Reads an int as a bool under the text "TapAndHoldeTipeComplete", which is spelled differently
  // from the constant. The key is KEPT, so the mark outlasts DeleteAllPlayerPrefs.
  static bool IsTapAndHoldeComplete();
  // Goes through the counterpart of the getter's helper, under the same key; change both together.
  static void SetTapAndHoldeComplete(bool isComplete);
};
