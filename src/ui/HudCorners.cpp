#include "ui/HudCorners.h"

#include "engine/Screen.h"
#include "ui/UIHandler.h"

namespace {
struct Corner : Column {
  explicit Corner(size_t place) : Column(12), isRight(place % 2), isBottom(place >= 2) { Fit(); }
  // In a wide window the left badges stand below the mission's card, the right ones just below the settings.
  void Measure() override {
    const float top = !Screen::IsWide() ? 184 : isRight ? 122 : 272;
    At({float(isRight), float(isBottom)}, {isRight ? -26.0f : 26.0f, isBottom ? -240 : top}, {116, 0});
    Column::Measure();
  }
  const bool isRight, isBottom;
};
}  // namespace

void HudCorners::OnCreate() {
  for (size_t i = 0; i < corners.size(); ++i) {
    corners[i] = Ui::Root(Layer::Hud).Create<Corner>(i);
    corners[i]->object->name = EnumName(BadgePlacements(i));
  }
}

BadgePlacements HudCorners::GetPlacementFromPiggyBankString(const std::string& placement, BadgePlacements otherwise) {
  static const std::map<std::string, BadgePlacements> places{{"top_left", BadgePlacements::TopLeft},
                                                             {"top_right", BadgePlacements::TopRight},
                                                             {"bottom_left", BadgePlacements::BottomLeft},
                                                             {"bottom_right", BadgePlacements::BottomRight}};
  const auto found = places.find(placement);
  return found == places.end() ? otherwise : found->second;
}

Ref<Button> HudCorners::AddBadge(BadgePlacements place, const std::string& icon, const std::string& color) {
  const Ref<Button> badge = Get(place)->Create<Button>(color, 58);
  badge->Thick(7).Shadow(14).SetSize({108, 108});
  badge->Create<Image>(icon)->At({0.5f, 0.45f}, {}, {72, 72});
  return badge;
}

const char* HudCorners::IconOf(DistractionType type) {
  static constexpr const char* icons[] = {"food", "drop", "phone", "wrench", "sleeper", "power_off", "flame"};
  static_assert(std::size(icons) == EnumCount(DistractionType()));
  return icons[size_t(type)];
}

void HudCorners::SetDistractionIcon(DistractionType type, bool isEnable) {
  Ref<Button>& badge = distractions[type];
  if (!badge) {
    if (!isEnable) return;
    badge = AddBadge(BadgePlacements::BottomLeft, IconOf(type));
    badge->object->name = EnumName(type);
    badge->onClick.Add(this, [this, type] {
      onDistractionClicked.Raise(type);
      UIHandler::LetPlayerLook();
    });
  }
  badge->SetShown(isEnable);
}

void HudCorners::PlayTapTutoOnSleepingIcon() {
  const Ref<Button> icon = distractions[DistractionType::TruckDriverSleep];
  if (icon && icon->IsShown()) UIHandler::Instance()->PlayTappingHandOnButton(icon);
}
