#pragma once

#include "core/Singleton.h"
#include "engine/Model.h"
#include "engine/Record.h"
#include "engine/Texts.h"
#include "events/ChaseManager.h"
#include "save/RecordFile.h"
#include "store/StoreLogicAndController.h"
#include "ui/BaseScreen.h"

// A piggy bank as designers set it, in content/tuning/piggy_bank.json or the remote value "piggy_config". Dates are
// texts; one without any comes anew each week and sleeps on Mondays.
struct PiggyBankConfig {
  std::string piggy_id;
  std::string start_cool_down_time, start_time, end_time;
  // The moment that brings it on screen.
  std::string trigger = "login";
  std::string badge_placements = "top_left";
  // So much of this task makes a milestone, and each milestone adds so many gems.
  ChaseTaskType type = ChaseTaskType::UPGRADE_HOUSE_FACTORY;
  int effort = 20, total_milestone = 100, reward_per_milestone = 15;
  // It can't be broken before.
  int piggy_min_milestone_for_collect = 40;
  std::string productId_purchase = "piggy_bank";
  // Full, it opens by itself so often, and so many hours apart.
  int pop_up_cooldown = 6, max_pop_up_system_open = 2;
  void Check() const;
  FIELDS(piggy_id, start_cool_down_time, start_time, end_time, trigger, badge_placements, type, effort, total_milestone,
         reward_per_milestone, piggy_min_milestone_for_collect, productId_purchase, pop_up_cooldown,
         max_pop_up_system_open)

  int GetPiggyBankMaxCapacity() const { return total_milestone * reward_per_milestone; }
  int GetPiggyCapAmount() const { return piggy_min_milestone_for_collect * reward_per_milestone; }
};

struct PiggyDataModel {
  bool isEnabled = true;
  std::vector<PiggyBankConfig> piggy_bank_config;
  FIELDS(isEnabled, piggy_bank_config)
};

// One that the player has or had, as it was when it came.
struct PiggyBankTask {
  PiggyBankConfig config;
  // Seconds since 1970.
  double coolDownTime = 0, startDate = 0, endTime = 0;
  int currentValue = 0, totalCollected = 0, lastUpdatedGemCount = 0;
  bool isPiggyBankBreak = false;
  int popUpAutoOpenCount = 0;
  double lastPopUpOpenTime = 0;
  FIELDS(config, coolDownTime, startDate, endTime, currentValue, totalCollected, lastUpdatedGemCount, isPiggyBankBreak,
         popUpAutoOpenCount, lastPopUpOpenTime)

  bool IsPiggyActive() const;
  bool IsCoolDownStart() const;
  bool IsPiggyBankFull() const { return totalCollected >= config.GetPiggyBankMaxCapacity(); }
  bool IsReachedCapAmount() const { return totalCollected >= config.GetPiggyCapAmount(); }
  // Something was done: the answer is how many gems that brought.
  int TriggerTaskIfValid(const ChaseTaskTriggerEventArgs& done);
};

// A piggy bank fills with gems while the player does something of one kind. Who buys its hammer gets them all.
class PiggyBankManager : public SingletonBaseController<PiggyBankManager> {
 public:
  void OnCreate() override;
  void OnFirstFrame() override;
  // The one that is there now, asleep or awake; null when there is none.
  PiggyBankTask* Current();
  void Break();
  void OpenScreen();

 private:
  struct SaveDataModel {
    std::vector<PiggyBankTask> piggyBankTasks;
    FIELDS(piggyBankTasks)
  };
  void CustomeStart();
  void ActivatePiggy(const PiggyBankConfig& config);
  void OnTaskTrigger(const ChaseTaskTriggerEventArgs& done);
  void Refresh();
  void OpenPopAuto();
  void SellHammer(const std::string& productId);
  void GiveBalance(const std::string& productId);
  void Save() { file.Save(); }

  FileBasedSavingMechanism<SaveDataModel> file{{"PiggyBank_v1.bin"}};
  std::set<std::string> triggered;
  Ref<Button> widget;
  Ref<Text> widgetText;
  Ref<Model> monument;
};

class PiggyBankScreenView : public BaseScreen {
 public:
  PiggyBankScreenView() { ShowBalances(); }
  std::string screenTitle() const override { return Tr("Store", "piggy"); }

 protected:
  void Fill() override;
  void OnClickClose() override { HideAndDestroy(); }
};
