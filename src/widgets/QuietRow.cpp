#include "widgets/QuietRow.h"

static constexpr float lineHeight = 64;

void QuietRow::OnCreate() {
  InfoRow::OnCreate();
  line = Create<Button>(Color{0, 0, 0, 0});
  line->object->name = "About " + title->Get();
  line->Thick(0).Fill();
  line->AddLabel("<icon=" + firstIcon + "> " + title->Get(), 32, Theme::Get("text soft"));
  line->onClick.Add(this, [this] {
    Unfold();
    onUnfolded.Raise();
  });
  Unfold(false);
}

void QuietRow::OnEnable() {
  if (line) Unfold(false);
}

void QuietRow::Unfold(bool isWanted) {
  line->SetShown(!isWanted);
  for (const Ref<Widget>& part : std::initializer_list<Ref<Widget>>{image, title, text, actions})
    part->SetShown(isWanted);
  SetColor(isWanted ? Theme::Get("row") : Color{0, 0, 0, 0});
}

Vec2 QuietRow::Wanted() { return IsUnfolded() ? InfoRow::Wanted() : Vec2{size.x, lineHeight}; }
