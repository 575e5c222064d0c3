/*
 * Adds single notes to a stereo sound, as sums of sine waves with filtered noise for breath and
 * touch. A name picks a row of the table, whose function turns the note's pitch into modes; a
 * Player made for that one note then adds each mode, and after them the noise, to what the sound
 * already holds. Loudness and pitch are worked out once for each block of samples. Chance comes
 * from a seed made of the note's pitch and start, so the same note sounds the same each time.
 */
#include "tools/content/Instruments.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstdint>
#include <numbers>

namespace Content {

namespace {

constexpr double turn = 2 * std::numbers::pi;
constexpr size_t block = 32;  // samples over which a loudness is a straight line
// Modes from the first number of hertz on are left out. The second is compared with a mode's
// loudness before the note's own loudness is applied.
constexpr double highest = 15000, inaudible = 0.0004;

// The meaning of ring depends on isHeld of the instrument, so a row must pair its function with
// the right flag. A struck mode is divided by its ring, which therefore can't be 0 there, while
// the first mode of a held one has just that.
struct Mode {
  double ratio = 1, loudness = 1;
  double ring = 0;  // seconds until a third is left; of what is held: how much later than the first it comes
};
using Modes = std::vector<Mode>;

// A string plucked at a share of its length has no tone that would rest there.
Modes Plucked(double hertz, double place, double ring, double dullness) {
  Modes modes;
  // At 440 hertz this gives 15 tones, as the sixteenth would be at 7040. The root stretches the
  // higher ones a little, as stiffness does in a string: the sixteenth lies at 16.08 times the
  // first. High notes ring shorter, at 880 hertz half as long as at 220.
  for (int i = 1; i <= 16 && hertz * i < 7000; i++)
    modes.push_back({i * std::sqrt(1 + 4e-5 * i * i),
                     std::abs(std::sin(i * std::numbers::pi * place)) / std::pow(i, 1.25),
                     ring * std::sqrt(220 / hertz) / (1 + dullness * (i - 1))});
  return modes;
}

// A body of wood strengthens what is near its own tone.
Modes Held(double hertz, int count, double fall, double body, double late) {
  Modes modes;
  for (int i = 1; i <= count && hertz * i < 6500; i++) {
    // The distance is in octaves. A tone at the body's own pitch gets a factor of 1.5, one an
    // octave away about 0.87, and far ones get close to 0.5.
    double distance = std::log2(hertz * i / body);
    modes.push_back({double(i), (0.5 + std::exp(-distance * distance)) / std::pow(i, fall), late * (i - 1)});
  }
  return modes;
}

// The rows below are filled by position, so a new field belongs at the end, or each row has to
// change. An instrument without modes is noise alone.
struct Instrument {
  const char* name;
  Modes (*modes)(double hertz);
  double attack = 0.003, release = 0.08;  // seconds
  bool isHeld = false;
  int players = 1;
  double vibrato = 0;  // halftones
  double breath = 0;   // what one hears of air, skin or finger beside the tone
  double strength = 1;
};

const Instrument instruments[] = {
    {"harp", [](double hertz) { return Plucked(hertz, 0.31, 0.7, 0.45); }, 0.004, 0.15, false, 1, 0, 0.02, 1},
    {"lute", [](double hertz) { return Plucked(hertz, 0.17, 0.55, 0.3); }, 0.002, 0.08, false, 1, 0, 0.04,
     0.9},
    {"pluck", [](double hertz) { return Plucked(hertz, 0.36, 0.17, 0.5); }, 0.004, 0.06, false, 2, 0, 0.03,
     0.9},
    {"strings", [](double hertz) { return Held(hertz, 14, 1.25, 600, 0.12); }, 0.3, 0.55, true, 3, 0.13, 0,
     0.5},
    {"fiddle", [](double hertz) { return Held(hertz, 14, 1.15, 900, 0.15); }, 0.09, 0.2, true, 1, 0.2, 0.01,
     0.7},
    {"horn", [](double hertz) { return Held(hertz, 10, 1.35, 420, 0.45); }, 0.07, 0.18, true, 2, 0.05, 0.006,
     0.8},
    {"flute",
     [](double) { return Modes{{1, 1, 0}, {2, 0.3, 0.4}, {3, 0.17, 0.8}, {4, 0.06, 1.2}, {5, 0.03, 1.6}}; },
     0.07, 0.16, true, 1, 0.14, 0.08, 1},
    {"wood",  // a bar on cords
     [](double hertz) {
       double ring = 0.22 * std::sqrt(400 / hertz);
       return Modes{{1, 1, ring}, {3.93, 0.22, ring / 4}, {9.2, 0.08, ring / 10}};
     },
     0.001, 0.03, false, 1, 0, 0.12, 1},
    {"block",  // a hollow one, or a table
     [](double) { return Modes{{1, 1, 0.03}, {1.52, 0.6, 0.022}, {2.43, 0.35, 0.014}, {3.9, 0.2, 0.008}}; },
     0.0007, 0.02, false, 1, 0, 0.3, 1},
    {"drum",
     [](double) {
       return Modes{
           {1, 1, 0.16}, {1.59, 0.75, 0.13}, {2.14, 0.55, 0.1}, {2.65, 0.35, 0.07}, {3.6, 0.2, 0.05}};
     },
     0.002, 0.05, false, 1, 0, 0.25, 1},
    {"coin",
     [](double) { return Modes{{1, 1, 0.11}, {1.51, 0.5, 0.09}, {2.74, 0.35, 0.05}, {4.1, 0.1, 0.03}}; },
     0.0007, 0.04, false, 1, 0, 0.02, 0.7},
    {"blade",
     [](double) {
       // The second mode is the loudest here, so the ear finds the pitch above that of the note.
       return Modes{{1, 0.6, 0.08}, {1.83, 1, 0.12}, {2.76, 0.6, 0.09}, {4.42, 0.4, 0.05}, {5.4, 0.25, 0.04}};
     },
     0.0007, 0.05, false, 1, 0, 0.5, 0.7},
    {"air", nullptr, 0.05, 0.1, true, 1, 0, 1, 1},  // around the pitch of its note
};

const Instrument* Find(const std::string& name) {
  auto found = std::ranges::find(instruments, name, &Instrument::name);
  return found == std::end(instruments) ? nullptr : found;
}

uint32_t Chance(uint32_t& seed) { return seed = seed * 1664525 + 1013904223; }
// The lowest eight bits are dropped because they repeat soonest in such a generator. What is left
// gives 0 up to, but not including, 1.
double Share(uint32_t& seed) { return (Chance(seed) >> 8) / double{1 << 24}; }

double Smooth(double share) {
  share = std::clamp(share, 0.0, 1.0);
  return share * share * (3 - 2 * share);
}

class Player {
 public:
  Player(const Instrument& instrument, const Note& note, Stereo& sound)
      : instrument(instrument), note(note), sound(sound), first(static_cast<size_t>(note.start * soundRate)) {
    // The lower bounds keep Level from dividing by zero and the sound from clicking when a note
    // asks for no attack or release.
    attack = std::max(0.0005, instrument.attack * note.attack);
    release = std::max(0.002, instrument.release * note.release);
    seed = static_cast<uint32_t>(note.hertz * 977 + note.start * 7919) | 1;
  }

  void Play() {
    if (instrument.modes)
      for (int player = 0; player < instrument.players; player++) PlayTone(player);
    if (instrument.breath > 0) PlayAir();
  }

 private:
  // A player lets a tone stand before he moves it.
  double Vibrato(double now) const {
    if (instrument.vibrato == 0) return 0;
    return instrument.vibrato * Smooth((now - 0.25) / 0.5) * std::sin(turn * (4.9 * now + phase));
  }

  // A factor for the frequency. The bend grows evenly until the note's length is over and then
  // stays: one of 12 halftones has reached 1.41 at half of the length and 2 at its end.
  double Pitch(double now) const {
    double halftones = note.bend * std::min(1.0, now / std::max(0.01, note.length));
    return std::pow(2, (halftones + detune + Vibrato(now)) / 12);
  }

  // The vibrato sways the loudness, too: 0.2 halftones are also a fifth of the level. A held tone
  // fades from the note's length on, a struck one only if it has a time to be muted; otherwise its
  // modes die away by themselves.
  double Level(double now) const {
    double level = Smooth(now / attack) * (1 + Vibrato(now));
    double end = instrument.isHeld ? note.length : note.mute;
    if (end > 0) level *= 1 - Smooth((now - end) / release);
    return level;
  }

  void PlayTone(int player) {
    phase = Share(seed);
    detune = instrument.players > 1 ? (player - (instrument.players - 1) / 2.0) * 0.09 : 0;
    // Players of a group sit side by side.
    double pan = std::clamp(note.pan + (instrument.players > 1 ? (player - 1) * 0.35 : 0), -1.0, 1.0);
    // The squares of both sides add up to 1, so a note is equally strong wherever it stands: in
    // the middle each side gets 0.71, and at -1 the left gets all.
    double left = std::cos((pan + 1) * turn / 8), right = std::sin((pan + 1) * turn / 8);
    double strength = note.loudness * instrument.strength / std::sqrt(instrument.players);
    for (const Mode& mode : instrument.modes(note.hertz))
      if (note.hertz * mode.ratio < highest) PlayMode(mode, strength * left, strength * right);
  }

  void PlayMode(const Mode& mode, double left, double right) {
    double ring = mode.ring * note.ring;
    // Held modes begin anywhere in their turn, so that their peaks don't pile up. Struck ones
    // begin at zero, where a sine starts without a jump.
    double angle = instrument.isHeld ? turn * Share(seed) : 0;
    // The power lets high modes of a held tone come in later and leave sooner: at a level of 0.5 a
    // ring of 1 gives 0.25. A struck mode just dies away.
    auto loudnessAt = [&](double now) {
      double level = Level(now);
      return mode.loudness *
             (instrument.isHeld ? std::pow(level, 1 + mode.ring) : level * std::exp(-now / ring));
    };
    // After eight times its ring a struck mode is down to 0.00034, which is below inaudible.
    double longest = instrument.isHeld ? note.length + release : ring * 8 + attack;
    size_t count = static_cast<size_t>(longest * soundRate / block) + 1;
    sound.Reach(first + count * block);
    double loudness = loudnessAt(0);
    for (size_t i = 0; i < count; i++) {
      double now = static_cast<double>(i * block) / soundRate;
      double step = turn * note.hertz * mode.ratio * Pitch(now) / soundRate;
      double next = loudnessAt(now + static_cast<double>(block) / soundRate),
             change = (next - loudness) / block;
      // The attack is waited for, since a note that is only just beginning is as quiet as one that
      // has ended.
      if (now > attack && next < inaudible && loudness < inaudible && now > note.length) break;
      // Within a block the wave is turned by one complex multiplication for each sample, which
      // needs no sine. Starting afresh from the angle in each block keeps rounding errors from
      // growing, and carrying the angle on keeps the wave unbroken.
      std::complex<double> wave = std::polar(1.0, angle), turning = std::polar(1.0, step);
      float *toLeft = &sound.left[first + i * block], *toRight = &sound.right[first + i * block];
      for (size_t j = 0; j < block; j++) {
        double value = wave.imag() * (loudness + change * static_cast<double>(j));
        toLeft[j] += static_cast<float>(value * left);
        toRight[j] += static_cast<float>(value * right);
        wave = {wave.real() * turning.real() - wave.imag() * turning.imag(),
                wave.real() * turning.imag() + wave.imag() * turning.real()};
      }
      loudness = next;
      angle = std::fmod(angle + step * block, turn);
    }
  }

  // Noise through a filter that lets pass what is near the note; a struck thing has a short one, above its
  // tone.
  void PlayAir() {
    bool isTone = instrument.modes != nullptr, isLong = instrument.isHeld;
    // At 440 hertz the noise lies around 1540 for a struck tone, 660 for a held one and 440 where
    // there is no tone.
    double center = isTone && !isLong ? std::min(6000.0, note.hertz * 3.5) : note.hertz * (isTone ? 1.5 : 1);
    double length = isLong ? note.length + release : 0.03;
    double strength = note.loudness * instrument.breath * 1.4;
    double left = std::cos((note.pan + 1) * turn / 8), right = std::sin((note.pan + 1) * turn / 8);
    size_t count = static_cast<size_t>(length * soundRate);
    sound.Reach(first + count);
    double low = 0, band = 0, tune = 0;
    for (size_t i = 0; i < count; i++) {
      double now = static_cast<double>(i) / soundRate;
      // The limit of 6500 hertz keeps the filter from running away, which it would do if tune
      // became too large.
      if (i % block == 0) tune = 2 * std::sin(turn / 2 * std::min(6500.0, center * Pitch(now)) / soundRate);
      // The band has to use the low value just renewed; with the old one the filter would be less
      // stable.
      low += tune * band;
      band += tune * (2 * Share(seed) - 1 - low - 1.1 * band);
      double level = isLong ? Level(now) : std::min(1.0, now / 0.001) * std::exp(-now / 0.006);
      float value = static_cast<float>(band * level * strength);
      sound.left[first + i] += value * static_cast<float>(left);
      sound.right[first + i] += value * static_cast<float>(right);
    }
  }

  const Instrument& instrument;
  const Note& note;
  Stereo& sound;
  const size_t first;
  double attack = 0, release = 0, phase = 0, detune = 0;
  uint32_t seed = 1;
};

}  // namespace

bool HasInstrument(const std::string& name) { return Find(name) != nullptr; }

// The name must be one that HasInstrument knows, since the result of Find is used without asking.
void Play(const std::string& instrument, const Note& note, Stereo& sound) {
  Player(*Find(instrument), note, sound).Play();
}

}  // namespace Content
