#pragma once

#include "core/DebugAction.h"

// Enters a group of actions into the one table that the panel, scripts, tests and tools use:
//   static const Actions money{"Money", {{"Add 10 Tickets", [] { … }}}};
struct Actions {
  struct Row {
    std::string label;
    std::function<void()> action;
    std::function<std::string()> state{};
  };
  Actions(const std::string& group, std::vector<Row> rows) {
    for (Row& row : rows)
      DebugAction::All().push_back({group, std::move(row.label), std::move(row.action), std::move(row.state)});
  }
};
