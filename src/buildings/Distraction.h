#pragma once

#include "core/Module.h"
#include "economy/GlobalTimerHandler.h"
#include "engine/Record.h"
#include "names/DistractionType.h"

// Something that may happen at a place, and the seconds until then: any whole number from the first up to, but without,
// the second.
struct DistractionWithFrequency {
  DistractionType distractionType = DistractionType::TruckBreakDown;
  int minFrequency = 0, frequency = 0;
  FIELDS(distractionType, minFrequency, frequency)
};

// What designers set for small incidents, by the place where they happen: content/tuning/incidents.json.
struct IncidentTuning {
  std::vector<DistractionWithFrequency> houses, depot, municipality;
  FIELDS(houses, depot, municipality)
  static const IncidentTuning& Get();
};

// Lets the building on whose object it is have a small incident after a while, each of its kinds as often as the
// others. The building tells when it is over.
class Distraction : public Component {
 public:
  explicit Distraction(std::vector<DistractionWithFrequency> kinds)
      : distractionType(kinds.at(0).distractionType), distractionWithFrequencies(std::move(kinds)) {}
  void OnCreate() override;
  void StartDistractionCountDown();
  // Begins now, or as soon as the player has had a rest from the last incident.
  void StartDistraction();
  // Calls "find" once a second until it has found a victim. After so many seconds without one "giveUp" is called.
  void LookForVictim(std::function<bool()> find, std::function<void()> giveUp, int patience = 90);

  // To be called when the player can see the incident, and when the player has helped.
  void ReportStart();
  void OnHelp() const;

  DistractionType distractionType;
  // The countdown or the incident runs.
  bool isDistructionStart = false;
  // When the player could see it, in seconds of play.
  float distractionStartTimeInSeconds = 0;

 private:
  const std::vector<DistractionWithFrequency> distractionWithFrequencies;
  TimerInfo timerInfo;
  Tween search;
};

// Keeps two incidents on their way from the first AddDistractionInList() on, lets the player see one at a time, and
// pays for help.
class DistractionManager : public Service<DistractionManager> {
 public:
  static constexpr size_t maxDistractionListCount = 2;
  // All places where something can happen.
  std::vector<Ref<Distraction>> distractionsList;

  void AddDistractionInList();
  void KeepQuietFor(double seconds) { quietUntil = Time::Now(Clock::Game) + seconds; }
  void GiveRewardOnClickDistraction(const Ref<Component>& where);

  // The end comes with the seconds that the player took to help.
  Event<DistractionType> onDistractionStart;
  Event<DistractionType, float> onDistractionComplete;

 private:
  friend class Distraction;
  void OnDistractionComplete(Distraction& distraction);
  // The incident that began last and isn't over. When it ends, none begins before quietUntil.
  Ref<Distraction> running;
  double startedAt = 0, quietUntil = 0;
  std::vector<Ref<Distraction>> activeDistraction;
};
