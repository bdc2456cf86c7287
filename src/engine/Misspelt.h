#pragma once

#include "engine/Content.h"

// Names what stands in a text but not in the record that was read from it: it is misspelt.
void TellMisspelt(const boost::json::value& written, const boost::json::value& record, const JsonPlace& place);

// Content::Load for files whose every name must be known, and which name all that the record needs.
template <class T>
bool LoadAllOf(T& record, const std::string& key) {
  if (!Content::Load(record, key, true)) return false;
  const std::string name = key + ".json";
  const Path file = Content::Folder() / name;
  TellMisspelt(*Content::Find(key), ToJson(record), JsonPlace(name, &file));
  return true;
}
