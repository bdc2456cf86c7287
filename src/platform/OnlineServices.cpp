#include "platform/OnlineServices.h"

#include "engine/Engine.h"
#include "engine/PerGame.h"

static PerGame<std::optional<ServiceFailure::Kind>> trouble;
static PerGame<std::string> environment;

void OnlineServices::Initialize(const std::string& name) { environment = name; }
bool OnlineServices::IsInitialized() { return !environment->empty(); }

Path OnlineServices::Folder() {
  const char* shared = std::getenv("VELLUMTIDE_CLOUD");
  return shared && *shared ? Path(shared) : Engine::Get().options.data / "cloud";
}

void OnlineServices::Simulate(std::optional<ServiceFailure::Kind> next) { trouble = next; }

void OnlineServices::ThrowTrouble() {
  if (!*trouble) return;
  const bool isOffline = **trouble == ServiceFailure::Kind::Offline;
  throw ServiceFailure(**trouble, isOffline ? "there is no connection" : "the service refuses");
}
