#pragma once

#include "engine/Model.h"
#include "engine/Record.h"

// A short movement of a model's parts as designers write it, in content/clips/TABLE.json by name. Game logic may hang
// on its events: each comes exactly once a play, however long a frame takes.
struct Clip {
  // A time, and what x, y and z are then.
  using Key = std::array<float, 4>;
  struct Track {
    // A named part of the model; empty means the whole thing.
    std::string part;
    std::vector<Key> move, turn, scale;
    // The part is seen only between these two times.
    std::optional<std::array<float, 2>> shown;
    // The part's colour goes from the first of these to the last over the whole clip.
    std::vector<std::string> colors;
    FIELDS(part, move, turn, scale, shown, colors)
  };
  struct Event {
    float at = 0;
    std::string name;
    FIELDS(at, name)
  };

  float length = 1;
  bool loop = false;
  // The clip that plays after this one.
  std::string next;
  // Trigger() starts this clip by any of these words, whatever plays then.
  std::vector<std::string> triggers;
  std::vector<Event> events;
  std::vector<Track> tracks;
  FIELDS(length, loop, next, triggers, events, tracks)
  void Check() const;
};

// Plays the clips of one table on the model of its object. It rests while hidden, and poses the model when somebody
// looks.
class Animator : public Component {
 public:
  explicit Animator(const std::string& table);
  void OnFrame() override;
  void OnSeen() override;

  // From its beginning, or from a part of it; events before that are passed over. An unknown name changes nothing and
  // is logged once.
  void Play(const std::string& clip, float from = 0);
  // To wait in a routine until the clip is over: co_await animator->Run("dump").
  Routine Run(std::string clip);
  void Trigger(const std::string& word);
  void Stop() { clip = nullptr; }

  bool IsPlaying(const std::string& name) const { return clip && clipName == name; }
  bool IsPlaying() const { return clip != nullptr; }
  float Part() const { return clip ? time / clip->length : 1; }
  // 0 when there is no such clip.
  float Length(const std::string& clip) const;

  // 0 holds the pose.
  float speed = 1;
  Event<std::string> onEvent;
  // Tells a clip's name when it is over; one that loops never is.
  Event<std::string> onEnd;

 private:
  // Raises the events up to that time. False when a listener has started another clip or stopped this one.
  bool RaiseEventsUntil(float until);
  void ShowPose();

  const std::string table;
  const std::map<std::string, Clip>& clips;
  const Clip* clip = nullptr;
  std::string clipName;
  float time = 0;
  size_t nextEvent = 0;
  uint32_t play = 0;
};
