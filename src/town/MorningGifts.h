#pragma once

#include "core/Singleton.h"
#include "engine/Model.h"
#include "map/TownMap.h"
#include "save/DateTime.h"
#include "save/StoredValue.h"

// Over night the people of Marrowby make their town a little prettier: when the mayor comes back on a new day, one more
// thing stands there for good. They are listed in the town's map. What comes next is built beneath a cloth; with a hand
// from the mayor they manage two in one night.
class MorningGifts : public SingletonBaseController<MorningGifts> {
 public:
  void OnCreate() override;
  // The mayor was away since then. Only the first return of a day brings something.
  void OnReturn(DateTime since);
  // As after one more night; nothing once all are there.
  void PassNight();
  void LendAHand();
  // He did already, or there is only one left.
  bool IsHandWanted() const;
  // What he was told that a hand costs; 0 until he asks.
  const StoredValue<double> handPrice{"old_town", "morning_gift_hand"};

  // What the mayor hasn't been told of yet. Null on most returns.
  Ref<Model> Newest() const;
  // There is a second one, as he paid helpers.
  bool HadHelp() const { return Newest() && newOnes > 1; }
  // Who put it up.
  static std::string TextFor(const Ref<Model>& gift);
  // He has been told, and the camera takes him there.
  void ShowNewest();

  std::vector<Ref<Model>> gifts, secrets;
  // Somebody wants to know what is beneath a cloth.
  Event<> onSecretTapped;

 private:
  Ref<Model> PutUp(const TownMap::Gift& gift, const std::string& model);
  void HideNext();
  size_t CountNext() const;
  // The camera goes from one to the next.
  void ShowAround(std::vector<Ref<Model>> things);
  Routine Visit(std::vector<Ref<Model>> things);
  RoutineHandle tour;

  const StoredValue<int> count{"old_town", "morning_gifts"}, lastDay{"old_town", "last_morning"},
      newOnes{"old_town", "morning_gift_is_new"};
  const StoredFlag isHelped{"old_town", "morning_gift_is_helped"};
};
