#pragma once

#include "engine/Log.h"

namespace Offers {

// What the offers say of themselves in the game's log.
struct Logger {
  template <class... Args>
  static void Log(fmt::format_string<Args...> text, Args&&... args) {
    LogInfo("[Generic Offer] {}", fmt::format(text, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void LogWarning(fmt::format_string<Args...> text, Args&&... args) {
    ::LogWarning("[Generic Offer] [Warning] {}", fmt::format(text, std::forward<Args>(args)...));
  }
  template <class... Args>
  static void LogError(fmt::format_string<Args...> text, Args&&... args) {
    ::LogError("[Generic Offer] [Error] {}", fmt::format(text, std::forward<Args>(args)...));
  }
};

}  // namespace Offers
