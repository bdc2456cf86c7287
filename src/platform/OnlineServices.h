#pragma once

#include "engine/File.h"
#include "platform/Answer.h"

// What sign-in and cloud store stand on. Here it is a folder: "cloud" in the data folder, or the one that the
// environment variable VELLUMTIDE_CLOUD names, through which two data folders are two devices of one player.
struct OnlineServices {
  static void Initialize(const std::string& environment);
  static bool IsInitialized();

  static Path Folder();

  // For tests and developers: from now on everything fails this way.
  static void Simulate(std::optional<ServiceFailure::Kind> trouble);
  // Does the work and answers with its result or with the failure it throws.
  template <class Work, class T = std::invoke_result_t<Work>>
  static Answer<T> Ask(Work&& work) {
    const Answer<T> answer;
    try {
      ThrowTrouble();
      answer.Give(work());
    } catch (const ServiceFailure& failure) {
      answer.Fail(failure);
    } catch (const std::exception& problem) {
      answer.Fail({ServiceFailure::Kind::Refused, problem.what()});
    }
    return answer;
  }

 private:
  static void ThrowTrouble();
};
