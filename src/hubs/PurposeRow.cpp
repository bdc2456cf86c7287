#include "hubs/PurposeRow.h"

#include "ui/UIHandler.h"
#include "widgets/SmallWidgets.h"

static constexpr float barHeight = 20;

void PurposeRow::OnCreate() {
  InfoRow::OnCreate();
  leastLines = 2;
  image->Hide();
  picture = Create<ModelView>(hub->rules.building);
  picture->At({0, 0.5f}, {6, 0}, {112, 112});
  progress = Create<Gauge>();
  AddShowMe(this, "Show purpose", [this] {
    const std::optional<HubDescription::Purpose> purpose = hub->rules.purpose();
    UIHandler::Instance()->CloseAllPanel();
    if (purpose) purpose->look();
    UIHandler::LetPlayerLook();
  });
  SetShown(hub->rules.purpose().has_value());
  Every(Clock::Real, 0, 0.5f, [this] { Refresh(); });
}

void PurposeRow::Refresh() {
  const std::optional<HubDescription::Purpose> purpose = hub->rules.purpose();
  ShowNextTime(*this, purpose.has_value());
  if (!purpose) return;
  title->Set(purpose->name);
  text->Set(purpose->text);
  picture->SetModel(purpose->model);
  progress->Set(purpose->progress);
}

// The bar stands beneath the text.
Vec2 PurposeRow::Wanted() {
  const Vec2 wanted = InfoRow::Wanted();
  progress->At({0, 1}, {128, -18}, {text->Size().x - 20, barHeight});
  return wanted + Vec2{0, barHeight + 8};
}
