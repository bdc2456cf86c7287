#pragma once

#include "engine/Enum.h"
#include "engine/Widget.h"
#include "names/DistractionType.h"

ENUM(BadgePlacements, TopLeft, TopRight, BottomLeft, BottomRight)

// The four places between the bars where badges stand one above the other: events, offers, and workers who need the
// mayor.
class HudCorners : public Component {
 public:
  void OnCreate() override;
  Ref<Column> Get(BadgePlacements place) const { return corners[size_t(place)]; }
  // The place that remote values call "top_left", "bottom_right" and so on.
  static BadgePlacements GetPlacementFromPiggyBankString(const std::string& placement,
                                                         BadgePlacements otherwise = BadgePlacements::BottomLeft);
  // A round button with a picture in one of the places.
  Ref<Button> AddBadge(BadgePlacements place, const std::string& icon, const std::string& color = "panel");

  static const char* IconOf(DistractionType type);
  // Shows while a worker is distracted, and leads to him.
  void SetDistractionIcon(DistractionType type, bool isEnable);
  Event<DistractionType> onDistractionClicked;
  // A hand on the icon of the driver who sleeps, if one does.
  void PlayTapTutoOnSleepingIcon();

 private:
  std::array<Ref<Column>, 4> corners;
  std::map<DistractionType, Ref<Button>> distractions;
};
