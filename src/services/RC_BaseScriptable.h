#pragma once

#include "engine/Content.h"

// Tuning by its key: the file content/tuning/<key>.json over the record's own values. Remote values will lie over both.
struct RC_BaseScriptable {
  template <class T>
  static T Load(const std::string& key) {
    T tuning;
    Content::Load(tuning, "tuning/" + key);
    return tuning;
  }
};
