#include "chase/DownloadAndCache.h"

#include "engine/Content.h"
#include "engine/Digest.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/PictureSize.h"
#include "platform/Http.h"

Path DownloadAndCache::GetRootPath() { return Engine::Get().options.data / "chase"; }
std::string DownloadAndCache::CreateCachePath(const std::string& key) { return Sha1(key); }
bool DownloadAndCache::HasCacheFile(const std::string& key) { return IsOrdinaryFile(GetRootPath() / key); }

bool DownloadAndCache::ClearCache(const std::string& key) {
  const bool wasThere = HasCacheFile(key);
  DeleteFile(GetRootPath() / key);
  return wasThere;
}

void DownloadAndCache::ClearAllCache() {
  // Without a player's folder the path would be a relative one, and the folder "chase" where the game was started would
  // be deleted.
  if (Engine::Get().options.data.empty()) return;
  std::error_code ignored;
  std::filesystem::remove_all(GetRootPath(), ignored);
}

static std::shared_ptr<const Picture> Load(const Path& file, int size = 0) {
  Picture picture = Picture::Load(file, size);
  return picture.pixels.empty() ? nullptr : std::make_shared<const Picture>(std::move(picture));
}

std::shared_ptr<const Picture> DownloadAndCache::LoadTextureFromCache(const std::string& textureURL) {
  constexpr float widest = 2400;
  const std::string key = CreateCachePath(textureURL);
  if (!HasCacheFile(key)) return nullptr;
  const Vec2 size = PictureSize(ReadFile(GetRootPath() / key).value_or(""));
  const bool isPicture = size.x >= 1 && size.y >= 1 && size.x <= widest && size.y <= widest;
  return isPicture ? Load(GetRootPath() / key) : nullptr;
}

Routine DownloadAndCache::DownloadTexture(std::string textureURL,
                                          std::function<void(std::shared_ptr<const Picture>)> callback) {
  if (textureURL.empty()) {
    LogError("Url is empty");
    callback(nullptr);
    co_return;
  }
  if (IsPlainFileName(textureURL)) {
    callback(Load(Content::Folder() / "icons" / (textureURL + ".svg"), 512));
    co_return;
  }
  std::shared_ptr<const Picture> picture = LoadTextureFromCache(textureURL);
  if (!picture) {
    const std::string key = CreateCachePath(textureURL);
    const Answer<HttpReply> answer = HttpGet(textureURL, 30);
    co_await answer.Arrival();
    const HttpReply& reply = answer.Get();
    if (reply.IsGood() && CreateFolder(GetRootPath()) && ReplaceFile(GetRootPath() / key, reply.body))
      picture = LoadTextureFromCache(textureURL);
    if (!picture) {
      LogError("Error downloading texture: {}\nurl:{}", reply.error.empty() ? "there is no picture" : reply.error,
               textureURL);
      ClearCache(key);
    }
  }
  callback(picture);
}
