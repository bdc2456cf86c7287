#pragma once

#include "engine/Follower.h"

// Leads the follower beside it over a chain of ways by one running number; each way has its own part of the range.
class MultiSplineFollower : public Component {
 public:
  struct SplineData {
    Spline spline;
    float from = 0, to = 1;
  };
  explicit MultiSplineFollower(std::vector<SplineData> splineDatas) : splineDatas(std::move(splineDatas)) {}
  void OnFirstFrame() override;
  // Leads the follower on by a tenth of the range each second.
  void OnFrame() override { ManualUpdate(time += 0.1f * Time::Frame()); }
  void ManualUpdate(float lerp);
  int CurrentSpline() const { return currentSplineIndex; }

 private:
  void Take(int index);

  const std::vector<SplineData> splineDatas;
  int currentSplineIndex = 0;
  float time = 0;
};

// Leads the follower beside it along one way after the other, round and round.
class RuntimeSplineChangeFollower : public Component {
 public:
  explicit RuntimeSplineChangeFollower(std::vector<Spline> splines) : splines(std::move(splines)) {}
  void OnFirstFrame() override;
  int Current() const { return int(next % splines.size()); }

 private:
  const std::vector<Spline> splines;
  size_t next = 0;
};

// For developers: tells in each frame where on a way the nearest point to a thing is.
class ClosestPointOnSpline : public Component {
 public:
  ClosestPointOnSpline(Spline spline, Ref<Component> target) : spline(std::move(spline)), target(target) {}
  void OnFrame() override;

 private:
  const Spline spline;
  const Ref<Component> target;
};
