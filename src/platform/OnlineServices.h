#pragma once

#include "engine/File.h"
#include "platform/Answer.h"

// What sign-in, cloud store and shop stand on. Here it is a folder: "cloud" in the data folder, or the one that the
// file cloud.json there names: {"folder": "~/Shared/vellumtide"}. Where several machines share that folder, their games
// meet in it, and any number of them may write there at once. The environment variable VELLUMTIDE_CLOUD goes before the
// file.
struct OnlineServices {
  static void Initialize(const std::string& environment);
  static bool IsInitialized();

  static Path Folder();
  // Whether other machines can see the folder, too.
  static bool IsShared();
  // Replaces a file in there, whoever else writes it now; false when it couldn't.
  static bool Write(const Path& file, std::string_view text);
  // Writes the file only when there is none yet. False when somebody was faster, or it couldn't.
  static bool WriteFirst(const Path& file, std::string_view text);

  // For tests and developers: from now on everything fails this way, or is answered so many seconds later.
  static void Simulate(std::optional<ServiceFailure::Kind> trouble);
  static void SimulateDelay(float seconds);
  static constexpr float never = std::numeric_limits<float>::infinity();

  // Does the work and answers with its result or with the failure it throws.
  template <class Work, class T = std::invoke_result_t<Work>>
  static Answer<T> Ask(Work&& work) {
    const Answer<T> answer;
    Deliver(Try(answer, [&] { return ThrowTrouble(), work(); }));
    return answer;
  }
  // The same beside the game, for work that takes its time on a slow disk. The work may only use what it has copied.
  template <class Work, class T = std::invoke_result_t<Work>>
  static Answer<T> AskInBackground(Work work) {
    const Answer<T> answer;
    const std::optional<ServiceFailure> trouble = Trouble();
    DoInBackground([=] {
      return Try(answer, [&] {
        if (trouble) throw *trouble;
        return work();
      });
    });
    return answer;
  }

 private:
  // Gives an answer, on the game's own thread.
  using Delivery = std::function<void()>;
  template <class T, class Work>
  static Delivery Try(const Answer<T>& answer, const Work& work) {
    try {
      return [answer, result = work()] { answer.Give(result); };
    } catch (const ServiceFailure& failure) {
      return [answer, failure] { answer.Fail(failure); };
    } catch (const std::exception& problem) {
      return
          [answer, failure = ServiceFailure(ServiceFailure::Kind::Refused, problem.what())] { answer.Fail(failure); };
    }
  }
  static void Deliver(Delivery delivery);
  static void DoInBackground(std::function<Delivery()> work);
  static std::optional<ServiceFailure> Trouble();
  static void ThrowTrouble();
};
