#include "town/OldPhoto.h"

#include "engine/Texts.h"
#include "town/MorningGifts.h"
#include "town/TrashPileData.h"
#include "town/View_IndiHousing.h"
#include "ui/TutorialHandler.h"
#include "ui/UIHandler.h"

static int FoundLandmarks() {
  return int(std::ranges::count_if(TrashPileData::Instance()->trashPiles, [](const Ref<TrashPileScript>& plot) {
    return plot->isComplete && View_IndiHousing::IsLandmark(plot->uniqueId);
  }));
}

std::string OldPhoto::Latest() { return told > 0 ? Tr("old_photo", std::to_string(told)) : ""; }

std::string OldPhoto::Next() {
  if (IsWhole() && !isPlanTold) return "plan";
  if (MorningGifts::Instance()->AllStand() && !isFairTold) return "fair";
  const std::string next = std::to_string(told + 1);
  return told < FoundLandmarks() && Texts::Has("old_photo", next) ? next : "";
}

Routine OldPhoto::TellOn() {
  while (true) {
    co_await RealSeconds(5);
    if (Next().empty()) continue;
    // A landmark's first day comes first.
    co_await GameSeconds(25);
    co_await UIHandler::WaitUntilIdle(3);
    const std::string line = Next();
    TutorialHandler::LetGuideTell(Tr("old_photo", line));
    if (line == "plan") {
      isPlanTold = true;
    } else if (line == "fair") {
      isFairTold = true;
    } else {
      told = told + 1;
    }
    // Who has dug out many before hears it bit by bit. But who has found the last piece wants to know how it goes on.
    co_await GameSeconds(IsWhole() && !isPlanTold ? 1 : 150);
  }
}
