#include "ui/SoundController.h"

#include "ui/SettingPanel.h"
#include "ui/UIHandler.h"

void SoundController::OnCreate() {
  const auto make = [this](Ref<Sound>& sound, const char* name, SoundGroup group = SoundGroup::Effects) {
    sound = Create<Sound>(name, group);
    sound->object->name = name;
  };
  // Sounds get ready in this order. The music comes first, as it belongs to the town's first picture.
  make(BgPlay, "bgMusic", SoundGroup::Music);
  BgPlay->Play();
  make(TapSound, "TapSound");
  make(levelUp, "levelUp");
  make(confettie, "confettie");
  make(skipTime, "skipTime");
  make(dialogue, "Dialogue");
  make(cashcollection, "cashcollection");
  make(speech_1, "speech_1");
  make(speech_2, "speech_2");
  make(truckStart, "TruckStart");
  make(helicopter, "helicopter");
  make(drone, "Drone");
  make(managerAudioSource, "Manager");
  make(meteorClip, "Meteor");
  make(moonStoneCollectAudioSource, "MoonstoneAudioSource");
  make(Chapter_loop, "Chapter_loop", SoundGroup::Music);
  make(Trash_Chapter_start, "Trash_Chapter_start");
  make(Treasure_entry, "Treasure_entry");
  make(Treasure_open, "Treasure_open");
  make(Treasure_top_to_open_jump_loop, "Treasure_top_to_open_jump_loop");
  make(Trophy_Entry, "Trophy_Entry");
  make(TownLife, "TownLife", SoundGroup::Ambience);
  TownLife->Play();
}

void SoundController::PlaySound(const Ref<Sound>& sound, float volume) {
  if (!sound || !UIHandler::Instance() || !SettingPanel::IsSoundOn()) return;
  sound->SetVolume(volume);
  sound->Play();
}

void SoundController::StopSound(const Ref<Sound>& sound) {
  if (sound) sound->Stop();
}
