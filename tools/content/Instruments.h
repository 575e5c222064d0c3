// What the sounds are played on: wood, strings, horns, and a few small things, each computed from the way it
// vibrates. One that is struck or plucked rings by itself; one that is bowed or blown sounds while it is
// held.
#pragma once

#include <string>
#include <vector>

namespace Content {

constexpr int soundRate = 48000;

struct Stereo {
  std::vector<float> left, right;

  void Reach(size_t count) {  // it is at least as long from now on
    if (left.size() >= count) return;
    left.resize(count);
    right.resize(count);
  }
};

struct Note {
  double hertz = 0, start = 0, length = 0, loudness = 0;  // seconds; the length of what is held
  double attack = 1, release = 1, ring = 1;               // times what its instrument does
  double bend = 0;                                        // halftones, which it has slid at its end
  double pan = 0;                                         // -1: from the left
  double mute = 0;                                        // seconds after which what rings is stopped by hand
};

bool HasInstrument(const std::string& name);
void Play(const std::string& instrument, const Note& note, Stereo& sound);

}  // namespace Content
