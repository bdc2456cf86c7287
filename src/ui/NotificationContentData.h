#pragma once

#include "core/Singleton.h"
#include "engine/Enum.h"
#include "engine/Record.h"
#include "platform/Notifications.h"
#include "save/StoredValue.h"

ENUM(SelectionMode, Random, Sequence)

// What the desktop says while nobody plays, and when: content/tuning/local_notification_config.json, or remote values.
struct NotificationConfig {
  // The texts themselves, or their keys in the table "Notifications". "{0}" are the hours since the player left.
  struct NotificationEntry {
    std::string title, subtitle;
    FIELDS(title, subtitle)
  };
  struct NotificationGroup {
    std::string id;
    std::vector<NotificationEntry> entries;
    FIELDS(id, entries)
  };
  // Sends up to `maxCap` reminders of a group, the first one `startInMinute` after the player has left. If that is 0,
  // it comes when the town stops working alone: content/tuning/offline.json.
  struct NotificationBehaviour {
    bool enable = false;
    std::string groupId;
    SelectionMode selectionMode = SelectionMode::Random;
    int maxCap = 3;
    float startInMinute = 0, repeatInMinute = 0;
    FIELDS(enable, groupId, selectionMode, maxCap, startInMinute, repeatInMinute)
  };
  std::vector<NotificationGroup> groups;
  std::vector<NotificationBehaviour> behaviour;
  FIELDS(groups, behaviour)
};

struct NotificationBuilder {
  static std::vector<Notifications::Notification> BuildFinalNotifications(const NotificationConfig& config);
};

// Hands the reminders to the desktop whenever the player leaves, and takes them back when he returns. It begins when he
// has come as far as the trash hub, and only if he wants it.
class NotificationContentData : public SingletonBaseController<NotificationContentData> {
 public:
  static inline const StoredFlag IsNotificationEnable{"global",
                                                      "Packages.LocalNotification.AbstractMobileNotification"};
  void OnFirstFrame() override;
  void OnPause(bool paused) override;

 private:
  Routine AskPermission();
};
