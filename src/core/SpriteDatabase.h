#pragma once

#include "engine/Record.h"

// Which icon stands for what, by ids that missions and screens use: content/tuning/SpriteDatabase.json.
class SpriteDatabase {
 public:
  SpriteDatabase();
  // The name of an icon in content/icons. Empty, with a warning, for an unknown id.
  std::string GetSpriteById(const std::string& id) const;

  struct SpriteEntry {
    std::string id, sprite;
    FIELDS(id, sprite)
  };
  // The first entry of an id counts.
  void InitializeDictionary(const std::vector<SpriteEntry>& spriteEntries);

 private:
  std::map<std::string, std::string> spriteDictionary;
};
