#include "events/DownloadAndCache.h"

#include "engine/Content.h"
#include "engine/Digest.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "platform/Http.h"

Path DownloadAndCache::GetRootPath() { return Engine::Get().options.data / "chase"; }
std::string DownloadAndCache::CreateCachePath(const std::string& key) { return Sha1(key); }
bool DownloadAndCache::HasCacheFileCheckByUrl(const std::string& textureURL) {
  return IsOrdinaryFile(GetRootPath() / CreateCachePath(textureURL));
}

void DownloadAndCache::ClearAllCache() {
  // Without a folder of the player's own it would lie wherever the game was started.
  if (Engine::Get().options.data.empty()) return;
  std::error_code ignored;
  std::filesystem::remove_all(GetRootPath(), ignored);
}

static std::shared_ptr<const Picture> Load(const Path& file, int size = 0) {
  Picture picture = Picture::Load(file, size);
  return picture.pixels.empty() ? nullptr : std::make_shared<const Picture>(std::move(picture));
}

Routine DownloadAndCache::DownloadTexture(std::string textureURL,
                                          std::function<void(std::shared_ptr<const Picture>)> callback) {
  if (IsPlainFileName(textureURL)) {
    callback(Load(Content::Folder() / "icons" / (textureURL + ".svg"), 512));
    co_return;
  }
  const Path file = GetRootPath() / CreateCachePath(textureURL);
  std::shared_ptr<const Picture> picture;
  if (HasCacheFileCheckByUrl(textureURL)) picture = Load(file);
  if (!picture) {
    const Answer<HttpReply> answer = HttpGet(textureURL, 30);
    co_await answer.Arrival();
    const HttpReply& reply = answer.Get();
    if (reply.IsGood() && CreateFolder(GetRootPath()) && ReplaceFile(file, reply.body)) picture = Load(file);
    if (!picture) {
      LogError("Error downloading texture: {}\nurl:{}", reply.error.empty() ? "there is no picture" : reply.error,
               textureURL);
      DeleteFile(file);
    }
  }
  callback(picture);
}
