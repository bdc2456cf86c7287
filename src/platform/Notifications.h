#pragma once

// Reminders that the desktop shows while the game isn't in front, even when it was closed. Without a window, or where
// the desktop can't do it, they are only kept in the list.
struct Notifications {
  struct Notification {
    std::string title, text;
    // From now.
    double seconds = 0;
  };
  // The player says once whether he wants any, and may change his mind.
  static void AskPermission();
  static void SetPermission(bool isGranted);
  static bool IsPermissionGranted();

  // Returns the reminder's number, for cancelling.
  static int Schedule(const Notification& notification);
  static void Cancel(int number);
  static void CancelAll();
  static const std::map<int, Notification>& Scheduled();
};
