#include "../town/TownTest.h"
#include "store/StoreLogicAndController.h"
#include "ui/NotificationContentData.h"
#include "ui/SettingPanel.h"
#include "ui/UIManager.h"

TEST(Notifications, AreChosenByTheirRules) {
  Engine engine{{}};
  NotificationConfig config;
  FromJsonText(config, R"({
    "groups": [{"id": "two", "entries": [{"title": "a"}, {"title": "b"}]}, {"id": "none"}],
    "behaviour": [
      {"enable": true, "groupId": "two", "selectionMode": 1, "maxCap": 5, "startInMinute": 60, "repeatInMinute": 1440},
      {"enable": true, "groupId": "unknown", "selectionMode": 1},
      {"enable": true, "groupId": "none", "selectionMode": 1},
      {"enable": false, "groupId": "two"},
      {"enable": true, "groupId": "two", "selectionMode": 0, "maxCap": 5}]})",
               "test");
  const std::vector<Notifications::Notification> all = NotificationBuilder::BuildFinalNotifications(config);
  ASSERT_EQ(all.size(), 7u);
  std::string order;
  for (size_t i = 0; i < 5; ++i) order += all[i].title;
  EXPECT_EQ(order, "ababa");
  EXPECT_EQ(all[2].seconds, (60 + 2 * 1440) * 60);
  EXPECT_NE(all[5].title, all[6].title) << "by chance, but none twice";
}

TEST_F(TownTest, TheDesktopRemindsOnlyWhoIsAway) {
  engine.SetPaused(true);
  EXPECT_TRUE(Notifications::Scheduled().empty()) << "he has only begun";
  engine.SetPaused(false);
  NotificationContentData::IsNotificationEnable = true;
  engine.SetPaused(true);
  EXPECT_FALSE(Notifications::Scheduled().empty());
  engine.SetPaused(false);
  EXPECT_TRUE(Notifications::Scheduled().empty());
}

TEST_F(TownTest, TheDesktopTellsWhenTheTownStopsEarning) {
  NotificationContentData::IsNotificationEnable = true;
  const auto first = [this] {
    engine.SetPaused(true);
    double hours = 1000;
    for (const auto& [number, reminder] : Notifications::Scheduled()) hours = std::min(hours, reminder.seconds / 3600);
    engine.SetPaused(false);
    return hours;
  };
  EXPECT_EQ(first(), 4);
  StoreLogicAndController::Instance()->offlineManagerPurchased = true;
  EXPECT_EQ(first(), 18);
}

TEST_F(TownTest, WhoRefusedRemindersMayAllowThemInTheSettings) {
  NotificationContentData::IsNotificationEnable = true;
  Notifications::SetPermission(false);
  UIManager::GetScreen<SettingPanel>()->Display();
  engine.RunFor(1);
  UIManager::GetScreen<SettingPanel>()->object->FindNamed("reminders")->Find<Toggle>()->Set(true);
  EXPECT_TRUE(Notifications::IsPermissionGranted());
}
