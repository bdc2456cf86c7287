#include "municipality/ComposterQueue.h"

#include "map/TownMap.h"
#include "municipality/HumanTrashCollecter.h"

static constexpr const char* site = "composter";

Vec3 ComposterQueue::CheckPoint() const { return TownMap::Instance()->PlaceAt(site, "check point"); }
Vec3 ComposterQueue::DealersTruck() const { return TownMap::Instance()->PlaceAt(site, "behind the dealer's truck"); }
const std::vector<Vec3>& ComposterQueue::WayBack() const {
  return TownMap::Instance()->Site(site).places.at("way back beside the queue");
}

bool ComposterQueue::Join(const Cleaner& cleaner) {
  if (toSell > 0) {
    --toSell;
    sold.push_back(cleaner);
    return true;
  }
  if (IsQueuFull()) return false;
  waiting.push_back(cleaner);
  return true;
}

Vec3 ComposterQueue::GetTarget(const Cleaner& cleaner) const {
  return TownMap::Instance()->PlaceAt(site, "queue of cleaners", NumberOf(cleaner));
}

ComposterQueue::Cleaner ComposterQueue::GetHumanTrashCollecter() const {
  const bool isThere = !waiting.empty() && waiting[0]->humanState == HumanState::WattingAtComposter &&
                       (waiting[0]->Position() - GetTarget(waiting[0])).Length() < 2;
  return isThere ? waiting[0] : Cleaner();
}

void ComposterQueue::Sell(int count, const Cleaner& isServed) {
  toSell = count;
  for (const Cleaner& cleaner : std::vector(waiting)) {
    if (toSell == 0 || cleaner == isServed) continue;
    --toSell;
    sold.push_back(cleaner);
    Leave(cleaner);
  }
}
