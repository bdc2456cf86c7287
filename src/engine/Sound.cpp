#include "engine/Sound.h"

#include <SDL_hints.h>
#include <SDL_mixer.h>

#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/MainThread.h"
#include "engine/Notes.h"

struct Sound::Clip {
  Notes notes;
  // In seconds; for ever when it loops.
  double length = 0;
  // Rendered when it is first wanted; until then those that play it wait.
  std::vector<int16_t> samples;
  // The mixer's view of them, empty until then.
  Mix_Chunk chunk{};
  bool isOrdered = false;
  std::vector<Ref<Sound>> waiting;

  // A missing or broken file is logged once and stays silent.
  static std::shared_ptr<Clip> Find(const std::string& name) {
    static std::map<std::string, std::shared_ptr<Clip>> clips;
    std::shared_ptr<Clip>& clip = clips[name];
    if (clip) return clip;
    clip = std::make_shared<Clip>();
    const Path file = Content::Folder() / "sounds" / (name + ".sound");
    try {
      clip->notes = Notes::Read(ReadNeededFile(file), file.string());
      clip->length = clip->notes.loop > 0 ? 1e18 : clip->notes.Length();
    } catch (const std::exception& problem) {
      LogError("{}", problem.what());
    }
    return clip;
  }
};

struct SoundDevice {
  static constexpr int channelCount = 32;
  // Who played last on which channel.
  std::array<EntityId, channelCount> players;
  // Music takes a moment to render, so that happens beside the game.
  Worker worker;

  SoundDevice() { Mix_AllocateChannels(channelCount); }
  ~SoundDevice() { Mix_CloseAudio(); }

  void Order(const std::shared_ptr<Sound::Clip>& clip) {
    if (std::exchange(clip->isOrdered, true)) return;
    worker.Do([clip] {
      clip->samples = clip->notes.Render();
      MainThread::Post([clip] {
        clip->chunk = {0, reinterpret_cast<uint8_t*>(clip->samples.data()),
                       uint32_t(clip->samples.size() * sizeof(int16_t)), MIX_MAX_VOLUME};
        for (const Ref<Sound>& sound : std::exchange(clip->waiting, {})) {
          // Who asked twice is heard once.
          if (sound && sound->IsPlaying() && sound->Channel() < 0) sound->Begin();
        }
      });
    });
  }
};

static std::unique_ptr<SoundDevice> device;
static std::array<float, 3> groupVolumes{1, 1, 1};

void Sound::OpenDevice() {
  // Without a sound card only a sound server can be heard, and asking for a card anyway would fill the terminal.
  if (!std::filesystem::exists("/dev/snd")) SDL_SetHint(SDL_HINT_AUDIODRIVER, "pipewire,pulseaudio");
  if (Mix_OpenAudioDevice(Notes::rate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0) {
    device = std::make_unique<SoundDevice>();
  } else {
    LogInfo("no sound: {}", Mix_GetError());
  }
}

void Sound::CloseDevice() { device.reset(); }

Sound::Sound(std::string name, SoundGroup group) : clip(Clip::Find(name)), group(group) {
  if (device) device->Order(clip);
}

void Sound::Play() {
  Stop();
  begin = Time::Now(Clock::Real);
  if (!device) return;
  if (clip->chunk.abuf) {
    Begin();
  } else {
    clip->waiting.push_back(this);
  }
}

void Sound::Begin() {
  const int channel = Mix_PlayChannel(-1, &clip->chunk, clip->notes.loop > 0 ? -1 : 0);
  if (channel < 0) return;
  std::replace(device->players.begin(), device->players.end(), Id(), EntityId());
  device->players[size_t(channel)] = Id();
  FollowVolume();
}

void Sound::Stop() {
  if (const int channel = Channel(); channel >= 0) Mix_HaltChannel(channel);
  begin.reset();
}

bool Sound::IsPlaying() const { return begin && Time::Now(Clock::Real) < *begin + clip->length; }

void Sound::OnPause(bool paused) {
  const int channel = Channel();
  if (channel >= 0) paused ? Mix_Pause(channel) : Mix_Resume(channel);
}

// Where it is heard, -1 when nowhere.
int Sound::Channel() const {
  if (!device) return -1;
  const auto found = std::find(device->players.begin(), device->players.end(), Id());
  const int channel = int(found - device->players.begin());
  return found != device->players.end() && Mix_Playing(channel) ? channel : -1;
}

void Sound::FollowVolume() {
  const float loudness = isMuted ? 0 : groupVolumes[size_t(group)];
  if (const int channel = Channel(); channel >= 0) Mix_Volume(channel, int(std::lround(loudness * MIX_MAX_VOLUME)));
}

void Sound::SetMuted(bool muted) { isMuted = muted, FollowVolume(); }

void Sound::SetGroupVolume(SoundGroup group, float part) {
  groupVolumes[size_t(group)] = Clamp01(part);
  if (!device) return;
  for (const EntityId player : device->players) {
    if (const Ref<Sound> sound{player}) sound->FollowVolume();
  }
}
