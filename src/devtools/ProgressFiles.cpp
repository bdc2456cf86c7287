#include "devtools/ProgressFiles.h"

#include "cloud/ProgressSwitchController.h"
#include "engine/Engine.h"
#include "platform/RemoteValues.h"
#include "save/AppStatic.h"

static constexpr const char* progress = "VTD-users-progress.txt";

Path ProgressFiles::Folder() { return Engine::Get().options.data / "exports"; }

void ProgressFiles::Export(const std::string& fileName, const std::string& data) {
  const Path file = Folder() / fileName;
  if (!IsPlainFileName(fileName)) return LogError("{} is no name for a file", fileName);
  if (CreateFolder(Folder()) && ReplaceFile(file, data)) LogWarning("It's in {}", file.string());
}

void ProgressFiles::ExportUserProgressFile() {
  AppStatic::TriggerPreSaveEvent();
  Export(progress, AppStatic::DataSystem().CaptureCurrentState());
}

static void StartAgainWith(std::string town) {
  ProgressSwitchController::StartSwitching({.Data = std::move(town), .HasStringFileData = true});
}

void ProgressFiles::ImportProgressFile() {
  const std::optional<std::string> town = ReadFile(Folder() / progress);
  if (!town) return LogError("Put the town's file there first: {}", (Folder() / progress).string());
  StartAgainWith(*town);
}

void ProgressFiles::DumpAllRcDataToFolder() {
  for (std::string key : RemoteValues::Keys()) {
    const std::string value = RemoteValues::Json(key);
    std::ranges::replace(key, '/', '_');
    Export("remote " + key + ".txt", value);
  }
}

void ProgressFiles::Restart(const std::function<void()>& change) {
  AppStatic::TriggerPreSaveEvent();
  change();
  StartAgainWith(AppStatic::DataSystem().CaptureCurrentState());
}
