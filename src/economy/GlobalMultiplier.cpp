#include "economy/GlobalMultiplier.h"

#include "economy/Mults.h"

void GlobalMultiplier::OnFirstFrame() {
  ResetGlobalMultiplier();
  Every(Clock::Game, 1, 5, [this] { UpdateMultiplier(); });
}

void GlobalMultiplier::AddMultiplier(const std::string& key, float factor) {
  if (!(factor > 0)) {
    LogError("GlobalMultiplier:: Invalid value {} for {}", factor, key);
  } else if (!factors.emplace(key, factor).second) {
    LogWarning("GlobalMultiplier:: Duplicate key {}", key);
  }
  UpdateMultiplier();
}

void GlobalMultiplier::RemoveMultiplier(const std::string& key) {
  if (factors.erase(key) == 0) LogWarning("GlobalMultiplier:: Key not found, Key: {}", key);
  UpdateMultiplier();
}

void GlobalMultiplier::UpdateMultiplier() {
  product = 1;
  for (const auto& [key, factor] : factors) product *= factor;
  const float timed = Mults::GetTotalMult("cash");
  badgeText = fmt::format("{}x", int(std::nearbyint(product * timed)));
  isBadgeShown = timed > 1 || !factors.empty();
}

void GlobalMultiplier::SetOfferMultiplier(float factor) {
  if (!ContainMultiplier(KEY_2X_OFFER)) AddMultiplier(KEY_2X_OFFER, factor);
}

void GlobalMultiplier::SetTimerToResetGlobalMultipliuer(float seconds) {
  length = seconds;
  elapsed = 0;
  isTimerRunning = true;
}

void GlobalMultiplier::ResetGlobalMultiplier() {
  isTimerRunning = false;
  badgeFill = 0;
  if (ContainMultiplier(KEY_2X_OFFER)) RemoveMultiplier(KEY_2X_OFFER);
  UpdateMultiplier();
  completeEarningTime.Raise();
}

void GlobalMultiplier::OnFrame() {
  if (!isTimerRunning) return;
  elapsed += Time::Frame();
  // The badge fills in 200 steps, so that it isn't drawn anew with every frame.
  badgeFill = length > 0 ? std::floor(std::min(1.0f, elapsed / length) * 200) / 200 : 1;
  if (elapsed > length) ResetGlobalMultiplier();
}
