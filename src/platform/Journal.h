#pragma once

#include "engine/Record.h"

// The one journal of all that the game reports to outside services. Nothing leaves the computer: the developer tools
// show it and tests read it.
class Journal {
 public:
  struct Entry {
    // "publisher", "analytics", "attribution", "crash".
    std::string service;
    std::string name;
    boost::json::object details;
  };
  static void Add(std::string service, std::string name, boost::json::object details = {});
  // The latest thousand, oldest first.
  static const std::deque<Entry>& Entries();
  // The latest entry of that name, null if there is none.
  static const Entry* Find(std::string_view name);
  static int Count(std::string_view name);
};
