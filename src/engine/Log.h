#pragma once

// The helper `data` replaces this file.
template <class... Args>
void LogError(fmt::format_string<Args...> text, Args&&... args) {
  fmt::print(stderr, "{}\n", fmt::format(text, std::forward<Args>(args)...));
}
