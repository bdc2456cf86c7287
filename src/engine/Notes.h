#pragma once

// A sound or a piece of music as a short list of notes, from content/sounds/NAME.sound. Each line is one of
//   tempo 76                    times below count its beats; without it they are seconds
//   loop 64                     begins again after so long, and what still rings goes on over the new beginning
//   room 0.2                    how much it echoes
//   pluck 0 0.5 0.3 c4 e4+g4 - a3>c4
// where the last one is an instrument, when it begins, how long each note is, how loud, and its notes: sounded together
// with +, silent with -, gliding with >.
struct Notes {
  enum class Instrument : uint8_t { Tap, Pluck, Bell, Pad, Hum, Buzz, Hiss, Wind };
  struct Note {
    Instrument instrument;
    float start, length, volume;
    // In hertz.
    float from, to;

    // How long it is heard.
    float Ring() const;
  };
  std::vector<Note> notes;
  // 0 unless it loops.
  float loop = 0;
  float room = 0;

  // Throws with the line that can't be read.
  static Notes Read(std::string_view text, const std::string& what);
  // Until all of it has faded.
  float Length() const;
  // Left and right in turn, 44,100 of them a second.
  std::vector<int16_t> Render() const;
  static constexpr int rate = 44100;
};
