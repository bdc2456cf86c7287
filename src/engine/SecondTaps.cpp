#include "engine/SecondTaps.h"

#include "engine/PerGame.h"
#include "engine/Screen.h"
#include "engine/Widget.h"

// The last tap that was heard, and how many have been ignored since.
struct FirstTap {
  EntityId met;
  Vec2 position;
  double rememberedUntil = 0;
  int followers = 0;
};
static PerGame<FirstTap> first;

bool SecondTaps::Catch(Touch& touch, EntityId met) {
  constexpr float sameSpot = 60;
  // A player who goes on tapping after so many ignored taps means what is there now.
  constexpr int mostFollowers = 6;
  touch.isSecond = Time::Now(Clock::Real) < first->rememberedUntil &&
                   (touch.position - first->position).Length() < sameSpot * Screen::Unit();
  if (touch.isSecond && first->followers < mostFollowers && Ui::At(first->position).Id() != first->met)
    return ++first->followers;
  *first = {met, touch.position};
  return false;
}

void SecondTaps::Follow(const Touch& touch) {
  first->rememberedUntil = Time::Now(Clock::Real) + 0.45;
  const bool isDrag = (touch.position - touch.start).Length() > 14 * Screen::Unit();
  if (isDrag) Forget();
}

void SecondTaps::Forget() { *first = {}; }
