#include "offers/Saveable.h"

namespace Offers {

static constexpr const char* allSavedIds = "GenericOffer.AllSavedIds";

void SaveManager::AddId(const std::string& key) {
  std::vector<std::string> known = PersistentExtension::GetPersistentObject(allSavedIds, std::vector<std::string>());
  if (std::ranges::find(known, key) != known.end()) return;
  known.push_back(key);
  PersistentExtension::SetPersistentObject(allSavedIds, known);
}

void SaveManager::DeleteAllSaves() {
  for (const std::string& key : PersistentExtension::GetPersistentObject(allSavedIds, std::vector<std::string>()))
    PersistentExtension::DeletePersistentKey(key);
  PersistentExtension::DeletePersistentKey(allSavedIds);
}

}  // namespace Offers
