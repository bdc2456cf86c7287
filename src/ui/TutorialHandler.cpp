#include "ui/TutorialHandler.h"

#include "engine/Texts.h"
#include "engine/Widget.h"
#include "tutorials/FTUE_Handler.h"
#include "ui/UIHandler.h"

// Whether a note would cover the guide while he speaks, or a page between two chapters, for which the bars are hidden.
static bool IsInTheWay() {
  const Ref<FTUE_Handler> guide = FTUE_Handler::Instance();
  return (guide && guide->isPlayingAnyTutorial()) || !Ui::Root(Layer::Hud).IsShown();
}

// `left` is the room to the left of the words, for the guide's portrait.
static Ref<Widget> ShowNote(const std::string& text, float left = 40) {
  static constexpr const char* name = "CommonPopUp";
  Object& layer = Ui::Root(Layer::System);
  // A new note takes the place of the one before it.
  if (const Ref<Object> before = layer.FindNamed(name)) before->Destroy();
  const Ref<Surface> note = layer.Create<Surface>(Theme::Get("text"), Theme::Size("corner"));
  note->object->name = name;
  const Ref<Text> words = note->Create<Text>(text, Theme::Size("label"), Theme::Get("text light"));
  words->Bold().Wrap().Align(0.5f).Fill(left, 0, 40, 0);
  words->SetSize({820 - left, 0});
  // The note stands high up, just below the bars, as it often speaks of what the camera brings to the middle. Over a
  // window it stands at the bottom, as the window's title is at the top.
  const bool isOverWindow = UIHandler::IsAnyFullScreenOpen();
  const Vec2 size{860, words->Wanted().y + 60};
  isOverWindow ? note->Shadow().At({0.5f, 1}, {0, -40}, size) : note->Shadow().At({0.5f, 0}, {0, 390}, size);
  note->SetShown(!IsInTheWay());
  note->Every(Clock::Real, 0.1f, 0.1f, [note, isOverWindow, size] {
    const bool isWindowOpen = UIHandler::IsAnyFullScreenOpen();
    if (IsInTheWay() || (!isOverWindow && isWindowOpen)) return note->Destroy();
    // The window has been closed: at the bottom the note would now cover panels and buttons.
    if (!isWindowOpen) note->At({0.5f, 0}, {0, 390}, size);
  });
  note->object->SetLocalScale({0.7f, 0.7f, 0.7f});
  Scale(note, 1, 0.25f).Ease(Ease::OutBack).On(Clock::Real);
  return note;
}

void TutorialHandler::UpgradeTutorial(TutorialType type, const std::string& text) {
  FadeAway(ShowNote(Tr("hints", EnumName(type), text)), 0.4f).Delay(2.2f);
}

static Routine LeaveWhenRead(Ref<Widget> note, size_t letters) {
  co_await RealSeconds(1.5f + 0.04f * float(letters));
  const double end = Time::Now(Clock::Real) + 8;
  co_await Until([end] { return !Input::Touches().empty() || Time::Now(Clock::Real) > end; });
  FadeAway(note, 0.4f);
}

void TutorialHandler::TellUntilRead(const std::string& text) {
  const Ref<Widget> note = ShowNote(text);
  note->Start(LeaveWhenRead(note, text.size()));
}

Ref<ModelView> TutorialHandler::AddGuide(Widget& words, float size, float left) {
  const Ref<ModelView> guide = words.Create<ModelView>("orvo", Vec2{size, size}, 160.0f);
  guide->SetFocus("head", 1.5f);
  for (const char* part : {"smile", "bag"}) guide->ShowPart(part, false);
  guide->At({0, 1}, {left, 0}, {size, size});
  return guide;
}

void TutorialHandler::LetGuideTell(const std::string& text) {
  // The guide looks over the note's upper edge.
  constexpr float size = 250;
  const Ref<Widget> note = ShowNote(text, size - 30);
  AddGuide(*note, size);
  note->Start(LeaveWhenRead(note, text.size()));
}
