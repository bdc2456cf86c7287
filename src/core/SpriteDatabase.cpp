#include "core/SpriteDatabase.h"

#include "engine/Log.h"
#include "engine/Misspelt.h"

SpriteDatabase::SpriteDatabase() {
  struct Asset {
    std::vector<SpriteEntry> spriteEntries;
    LOCAL_FIELDS(spriteEntries)
  } asset;
  LoadAllOf(asset, "tuning/SpriteDatabase");
  InitializeDictionary(asset.spriteEntries);
}

void SpriteDatabase::InitializeDictionary(const std::vector<SpriteEntry>& spriteEntries) {
  spriteDictionary.clear();
  for (const SpriteEntry& entry : spriteEntries) {
    if (!spriteDictionary.emplace(entry.id, entry.sprite).second) {
      LogWarning("Duplicate sprite ID found: {}", entry.id);
    }
  }
}

std::string SpriteDatabase::GetSpriteById(const std::string& id) const {
  const auto found = spriteDictionary.find(id);
  if (found != spriteDictionary.end()) return found->second;
  LogWarning("Sprite with ID '{}' not found.", id);
  return {};
}
