#pragma once

struct GenericOffers {
  // What offers set up for a trigger point. There are no offers yet, so no trigger is set up.
  static bool TryGetTriggerArguments(std::string_view /*triggerId*/, std::vector<std::string>& arguments) {
    arguments.clear();
    return false;
  }
};
