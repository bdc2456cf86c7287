#pragma once

#include "core/Module.h"
#include "economy/GlobalTimerHandler.h"
#include "engine/Record.h"
#include "names/DistractionType.h"

// A kind of incident, and after how many seconds it comes: chance picks a whole number from minFrequency up to, but
// without, frequency.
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
  // Without any kinds nothing happens there.
  explicit Distraction(std::vector<DistractionWithFrequency> kinds)
      : distractionType(kinds.empty() ? DistractionType() : kinds[0].distractionType),
        distractionWithFrequencies(std::move(kinds)) {}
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
  // When the player could first see the incident, in seconds of play; 0 before that.
  float distractionStartTimeInSeconds = 0;

 private:
  const std::vector<DistractionWithFrequency> distractionWithFrequencies;
  TimerInfo timerInfo;
  Tween search;
};

// From the first AddDistractionInList() on, two places always have an incident that runs or is about to come. The
// player sees one at a time, and is paid for help.
class DistractionManager : public Service<DistractionManager> {
 public:
  static constexpr size_t maxDistractionListCount = 2;
  // All places that can have an incident.
  std::vector<Ref<Distraction>> distractionsList;

  void AddDistractionInList();
  void KeepQuietFor(double seconds) { quietUntil = Time::Now(Clock::Game) + seconds; }
  void GiveRewardOnClickDistraction(const Ref<Component>& where);

  // onDistractionComplete also tells how many seconds the player took to help.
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
