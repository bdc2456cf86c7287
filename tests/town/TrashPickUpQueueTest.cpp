#include "progression/PrestigeHandler.h"
#include "town/Controller_Housing.h"
#include "town/IndiHousingData.h"
#include "town/TownTest.h"
#include "town/TrashPickUpQueue.h"

TEST_F(TownTest, CollectorsGoThroughTheZonesOfTheirChapterInTurn) {
  const std::tuple<int, size_t, std::string> cases[] = {
      {0, 0, "1111"}, {1, 0, "2121"}, {2, 0, "1231"}, {2, 97, "2331"}, {3, 0, "1234"}};
  for (const auto& [chapter, skipped, zones] : cases) {
    PrestigeHandler::SetCurrentPrestigeLevel(chapter);
    const Ref<TrashPickUpQueue> queue = engine.Scene().Create<TrashPickUpQueue>();
    std::string seen;
    while (seen.size() < skipped + zones.size()) {
      // A house of each zone; those that wait already aren't added again.
      for (int house : {0, 5, 13, 24}) queue->EnqueueTrashBin(Controller_Housing::Instance()->GetHousingData(house));
      seen += std::to_string(int(queue->DequeueTrashBin()->zoneType()));
    }
    EXPECT_EQ(seen.substr(skipped), zones) << "chapter " << chapter;
    for (int rest = 0; rest < 8; ++rest) queue->DequeueTrashBin();
    EXPECT_TRUE(queue->IsBinQueuIsEmpty());
  }
  PrestigeHandler::SetCurrentPrestigeLevel(0);
}
