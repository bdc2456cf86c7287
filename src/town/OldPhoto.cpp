#include "town/OldPhoto.h"

#include "engine/Texts.h"
#include "town/TrashPileData.h"
#include "town/View_IndiHousing.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"

static int FoundLandmarks() {
  return int(std::ranges::count_if(TrashPileData::Instance()->trashPiles, [](const Ref<TrashPileScript>& plot) {
    return plot->isComplete && View_IndiHousing::IsLandmark(plot->uniqueId);
  }));
}

Routine OldPhoto::TellOn() {
  while (Texts::Has("old_photo", std::to_string(told + 1))) {
    co_await RealSeconds(5);
    if (told >= FoundLandmarks()) continue;
    // Its first day comes first.
    co_await GameSeconds(25);
    co_await UIHandler::WaitUntilIdle(3);
    told = told + 1;
    TutorialHandler::LetGuideTell(Tr("old_photo", std::to_string(told)));
    // Who has dug out many before hears it bit by bit.
    co_await GameSeconds(150);
  }
}
