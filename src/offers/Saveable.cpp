#include "offers/Saveable.h"

namespace Offers {

static constexpr const char* allSavedIds = "GenericOffer.AllSavedIds";

void SaveManager::AddId(const std::string& key) {
  std::vector<std::string> known = PersistentExtension::GetPersistentObject(allSavedIds, std::vector<std::string>());
  if (std::ranges::find(known, key) != known.end()) return;
  known.push_back(key);
  PersistentExtension::SetPersistentObject(allSavedIds, known);
}

void SaveManager::DeleteSaves(std::string_view beginning) {
  std::vector<std::string> known = PersistentExtension::GetPersistentObject(allSavedIds, std::vector<std::string>());
  const auto rest =
      std::ranges::stable_partition(known, [&](const std::string& key) { return !key.starts_with(beginning); });
  if (rest.empty()) return;
  for (const std::string& key : rest) PersistentExtension::DeletePersistentKey(key);
  known.erase(rest.begin(), rest.end());
  PersistentExtension::SetPersistentObject(allSavedIds, known);
}

}  // namespace Offers
