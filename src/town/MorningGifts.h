#pragma once

#include "core/Singleton.h"
#include "engine/Model.h"
#include "engine/Texts.h"
#include "map/TownMap.h"
#include "save/DateTime.h"
#include "save/StoredValue.h"

// Over night the people of Marrowby make their town a little prettier: when the mayor comes back on a new day, one more
// thing stands there for good, and with it the one that he ordered. They are listed in the town's map. Until then the
// surprise is built beneath a cloth, and the order can be seen in white.
class MorningGifts : public SingletonBaseController<MorningGifts> {
 public:
  using Gift = TownMap::Gift;
  void OnCreate() override;
  // The mayor was away since then. Only the first return of a day brings something, and more after several nights.
  void OnReturn(DateTime since);
  // As after so many more; nothing once all are there.
  void PassNights(int nights);
  // Then there is a fair.
  bool AllStand() const { return !surprise; }

  // A small, a fine and a grand one. They are left for him until he orders them, however long he saves.
  const std::vector<const Gift*>& Offers() const { return offers; }
  // One for each night.
  void Order(const Gift& gift);
  // Null until then.
  const Gift* Ordered() const;
  // The mayor's very first order is a present, if he takes the smallest.
  bool IsFree(const Gift& gift) const { return !hasOrdered && &gift == offers.front(); }

  // What the mayor hasn't been told of yet: his order comes first, if he made one. Nothing on most returns.
  std::vector<Ref<Model>> News() const;
  bool IsOrderAmongNews() const { return isNewestOrdered && newOnes > 0; }
  static std::string NameOf(const std::string& model) { return Tr("morning_gifts", model + "_name"); }
  // Who put it up.
  static std::string TextFor(const Ref<Model>& gift) { return Tr("morning_gifts", gift->Name()); }
  // He has been told, and the camera takes him there.
  void ShowNews();
  // He can order something today, and knows that he can.
  bool AwaitsOrder() const;
  // Whoever wants to know what will stand there is told.
  void TellOfTomorrow();

  // What stands, in the order in which it came, and what is being built: the surprise, and the order.
  std::vector<Ref<Model>> gifts, sites;
  Event<> onTomorrowWanted;

 private:
  Ref<Model> PutUp(const Gift& gift, const std::string& model);
  // For good: from now on it has something to tell.
  void Open(const Gift& gift);
  void TellOf(const Ref<Model>& gift);
  void InviteVisitors(size_t newest);
  bool Stands(const Gift& gift) const;
  // Decides what can be ordered and what comes by itself.
  void Plan();
  void ShowSites();
  Ref<Model> PutUpCloth(const Gift& place);
  // All in white, where it will stand.
  Ref<Model> PutUpSketch(const Gift& gift);
  // Over streets and water no cloth can stand: that is built where there is room until something else comes. Null when
  // there is none.
  const Gift* WorkshopFor(const Gift& gift) const;
  Routine AskForOrders();
  // The camera goes from one to the next.
  void ShowAround(std::vector<Ref<Model>> things);
  Routine Visit(std::vector<Ref<Model>> things);
  RoutineHandle tour;

  // Who has come to see what is new.
  Ref<Component> visitors;
  std::vector<const Gift*> offers;
  const Gift* surprise = nullptr;

  // Before anything could be ordered they came in the map's order: so many of the first ones stand, and after them
  // those of the list.
  const StoredValue<int> firstOnes{"old_town", "morning_gifts"};
  const StoredValue<std::vector<std::string>> laterOnes{"old_town", "morning_gifts_later"};
  const StoredValue<std::string> ordered{"old_town", "morning_gift_order"};
  // Ever, and today: what he has found himself nobody asks him for.
  const StoredFlag hasOrdered{"old_town", "morning_gift_was_ordered"}, isAsked{"old_town", "morning_gift_is_asked"};
  // How long he had played when the day began.
  const StoredValue<int> minutesBefore{"old_town", "morning_gift_minutes"};
  const StoredFlag isNewestOrdered{"old_town", "morning_gift_newest_is_order"};
  const StoredValue<int> lastDay{"old_town", "last_morning"}, newOnes{"old_town", "morning_gift_is_new"};
};
