/*
 * Steers the Follower beside it over several splines, or logs the nearest point on one.
 * MultiSplineFollower switches the follower off and sets its place from a running number, while
 * RuntimeSplineChangeFollower lets it run and hands it the next spline at each end. Both need at
 * least one spline.
 */
#include "toolbox/SplineFollowers.h"

#include "engine/Log.h"

void MultiSplineFollower::Take(int index) {
  currentSplineIndex = index;
  const Ref<Follower> follower = Find<Follower>();
  follower->SetEnabled(false);
  follower->Go(splineDatas[size_t(index)].spline);
}

void MultiSplineFollower::OnFirstFrame() {
  if (splineDatas.empty()) throw std::logic_error("there is no way to follow");
  Take(0);
}

// Each call leads at most to the next way or the one before.
void MultiSplineFollower::ManualUpdate(float lerp) {
  if (currentSplineIndex + 1 < int(splineDatas.size()) && lerp > splineDatas[size_t(currentSplineIndex) + 1].from) {
    Take(currentSplineIndex + 1);
  } else if (currentSplineIndex > 0 && lerp < splineDatas[size_t(currentSplineIndex)].from) {
    Take(currentSplineIndex - 1);
  }
  const SplineData& way = splineDatas[size_t(currentSplineIndex)];
  // On a way from 0.4 to 1, 0.7 gives 0.3 / 0.6 = 0.5. A way of no width would divide by zero, so
  // it stays at its start.
  Find<Follower>()->SetPart(way.to == way.from ? 0 : Clamp01((lerp - way.from) / (way.to - way.from)));
}

void RuntimeSplineChangeFollower::OnFirstFrame() {
  if (splines.empty()) throw std::logic_error("there is no way to follow");
  const Ref<Follower> follower = Find<Follower>();
  // next only grows and the remainder wraps it: with three ways, 3 leads back to way 0.
  follower->onEnd.Add(this, [this] { Find<Follower>()->Go(splines[++next % splines.size()]); });
  follower->Go(splines[0]);
}

void ClosestPointOnSpline::OnFrame() {
  if (!target || spline.IsEmpty()) return;
  const float along = spline.Nearest(target->Position());
  const Vec3 point = spline.At(along);
  LogInfo("Closest point: ({:.2f}, {:.2f}, {:.2f}), Percent: {:.4f}", point.x, point.y, point.z,
          along / spline.Length());
}
