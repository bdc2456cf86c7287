#pragma once

#include "engine/File.h"
#include "engine/Picture.h"
#include "engine/Routine.h"

// Pictures from the net. Each is loaded once and then kept in the player's folder, under a digest of its address.
struct DownloadAndCache {
  // The callback gets null when there is no picture. A name without an address is an icon of the game.
  static Routine DownloadTexture(std::string textureURL, std::function<void(std::shared_ptr<const Picture>)> callback);
  static Path GetRootPath();
  static std::string CreateCachePath(const std::string& key);
  static bool HasCacheFile(const std::string& key);
  static bool HasCacheFileCheckByUrl(const std::string& textureURL) {
    return HasCacheFile(CreateCachePath(textureURL));
  }
  // Null when the picture was never loaded, or when the file is no picture.
  static std::shared_ptr<const Picture> LoadTextureFromCache(const std::string& textureURL);
  // Deletes a picture, and returns whether there was one.
  static bool ClearCache(const std::string& key);
  static void ClearAllCache();
};
