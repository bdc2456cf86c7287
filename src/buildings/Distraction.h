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
  // Now, or as soon as the player has had his rest from the last one.
  void StartDistraction();
  // Asks once a second whether somebody fits, and gives up after so many seconds.
  void LookForVictim(std::function<bool()> find, std::function<void()> giveUp, int patience = 90);

  // It shows itself to the player; he has helped.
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

// Keeps two distractions counting as soon as somebody has asked for the first ones, lets the player see one at a time,
// and pays him for helping.
class DistractionManager : public Service<DistractionManager> {
 public:
  static constexpr size_t maxDistractionListCount = 2;
  // All places where something can happen.
  std::vector<Ref<Distraction>> distractionsList;

  void AddDistractionInList();
  void KeepQuietFor(double seconds) { quietUntil = Time::Now(Clock::Game) + seconds; }
  void GiveRewardOnClickDistraction(const Ref<Component>& where);

  // The second one comes with the seconds until the player helped.
  Event<DistractionType> onDistractionStart;
  Event<DistractionType, float> onDistractionComplete;

 private:
  friend class Distraction;
  void OnDistractionComplete(Distraction& distraction);
  // What happened last and isn't over. Afterwards nothing does for a while.
  Ref<Distraction> running;
  double startedAt = 0, quietUntil = 0;
  std::vector<Ref<Distraction>> activeDistraction;
};
