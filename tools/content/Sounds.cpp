// Sounds from recipes: a .sound file has a line for each note,
//
//   WAVE NOTE START LENGTH LOUDNESS [attack=S] [release=S] [bend=HALFTONES] [soft=HERTZ]
//   triangle E5 0.00 0.12 0.5 release=0.1
//
// with a sine, triangle, square, saw or noise wave, a note such as A4 or C#5 or a number of hertz, times in
// seconds, and `soft`, above which tones fade. `echo DELAY SHARE` repeats all that was played. A # at the
// start of a line makes it a remark.
#include <cmath>
#include <numbers>

#include "engine/base/Text.h"
#include "tools/content/Plan.h"

namespace Content {

using namespace Engine;

namespace {

constexpr int rate = 44100;
constexpr double longest = 120;  // seconds

struct Note {
  std::string wave;
  double hertz = 0, start = 0, length = 0, loudness = 0;
  std::map<std::string, double> options{{"attack", 0.005}, {"release", 0.05}, {"bend", 0}, {"soft", 0}};
};

double ReadPitch(const std::string& text) {
  if (std::optional<double> hertz = ParseDouble(text)) return *hertz;
  size_t halftone = std::string_view("C D EF G A B").find(text.empty() ? '?' : text[0]);
  if (halftone == std::string_view::npos || text.size() < 2) return 0;
  if (text[1] == '#') halftone++;
  std::optional<int32_t> octave = ParseInt32(text.substr(text[1] == '#' ? 2 : 1));
  // A4, the ninth halftone of its octave, has 440 hertz.
  return octave ? 440 * std::pow(2, *octave - 4 + (static_cast<double>(halftone) - 9) / 12) : 0;
}

double Wave(const std::string& kind, double turns, uint32_t& noise) {
  double phase = turns - std::floor(turns);
  if (kind == "sine") return std::sin(2 * std::numbers::pi * phase);
  if (kind == "triangle") return 1 - 4 * std::abs(phase - 0.5);
  if (kind == "square") return phase < 0.5 ? 0.6 : -0.6;
  if (kind == "saw") return 1.2 * phase - 0.6;
  noise = noise * 1664525 + 1013904223;
  return (noise >> 8) / double{1 << 23} - 1;
}

void Play(const Note& note, std::vector<double>& samples) {
  auto option = [&](const char* name) { return note.options.at(name); };
  size_t first = static_cast<size_t>(note.start * rate), count = static_cast<size_t>(note.length * rate);
  if (samples.size() < first + count) samples.resize(first + count);
  double turns = 0, soft = 0;
  uint32_t noise = 1;
  double share = option("soft") > 0 ? 1 - std::exp(-2 * std::numbers::pi * option("soft") / rate) : 1;
  for (size_t i = 0; i < count; i++) {
    double now = static_cast<double>(i) / rate, left = note.length - now;
    double level = std::min({1.0, option("attack") > 0 ? now / option("attack") : 1,
                             option("release") > 0 ? left / option("release") : 1});
    turns += note.hertz * std::pow(2, option("bend") * now / note.length / 12) / rate;
    soft += share * (Wave(note.wave, turns, noise) - soft);
    samples[first + i] += soft * level * level * note.loudness;
  }
}

void Echo(double delay, double share, std::vector<double>& samples) {
  size_t back = std::max<size_t>(1, static_cast<size_t>(delay * rate));
  samples.resize(samples.size() + 3 * back);
  for (size_t i = back; i < samples.size(); i++) samples[i] += samples[i - back] * share;
}

Bytes WriteWav(const std::vector<double>& samples) {
  Bytes file;
  auto write = [&](std::string_view mark, std::initializer_list<uint32_t> numbers, int size) {
    file.insert(file.end(), mark.begin(), mark.end());
    for (uint32_t number : numbers)
      for (int i = 0; i < size; i++) file.push_back(static_cast<uint8_t>(number >> (8 * i)));
  };
  uint32_t size = static_cast<uint32_t>(2 * samples.size());
  write("RIFF", {36 + size}, 4);
  write("WAVEfmt ", {16}, 4);
  write("", {1, 1}, 2);  // whole numbers, one channel
  write("", {rate, 2 * rate}, 4);
  write("", {2, 16}, 2);
  write("data", {size}, 4);
  for (double sample : samples)
    write("", {static_cast<uint32_t>(std::lround(std::clamp(sample, -1.0, 1.0) * 32767))}, 2);
  return file;
}

Bytes MakeSound(const Source& source) {
  std::vector<double> samples;
  int line = 0;
  for (const std::string& text : Split(AsText(source.bytes), "\n")) {
    line++;
    std::vector<std::string> parts = Split(text, " \t\r", true);
    if (parts.empty() || parts[0].starts_with('#')) continue;
    auto number = [&](size_t index) {
      std::optional<double> value = index < parts.size() ? ParseDouble(parts[index]) : std::nullopt;
      if (!value || *value < 0 || *value > longest)
        throw Mistake(source, line, "a number of seconds or a share is missing");
      return *value;
    };
    if (parts[0] == "echo") {
      Echo(number(1), std::min(number(2), 0.9), samples);
      continue;
    }
    Note note;
    note.wave = parts[0];
    if (note.wave != "sine" && note.wave != "triangle" && note.wave != "square" && note.wave != "saw" &&
        note.wave != "noise")
      throw Mistake(source, line, "\"" + note.wave + "\" is no wave");
    note.hertz = parts.size() > 1 ? ReadPitch(parts[1]) : 0;
    if (!(note.hertz > 0)) throw Mistake(source, line, "the note is missing, such as C#5 or 440");
    note.start = number(2);
    note.length = number(3);
    note.loudness = number(4);
    for (size_t i = 5; i < parts.size(); i++) {
      size_t equals = std::min(parts[i].find('='), parts[i].size());
      auto option = note.options.find(parts[i].substr(0, equals));
      std::optional<double> value =
          equals < parts[i].size() ? ParseDouble(parts[i].substr(equals + 1)) : std::nullopt;
      if (option == note.options.end() || !value)
        throw Mistake(source, line, "\"" + parts[i] + "\" is no option");
      option->second = *value;
    }
    Play(note, samples);
  }
  return WriteWav(samples);
}

}  // namespace

bool PlanSound(Plan& plan, const Source& source) {
  if (source.Ending() != "sound") return false;
  auto make = [&source](const Product&) { return MakeSound(source); };
  plan.products.push_back({source.Stem() + ".wav", {&source}, make, "audio", {source.Stem()}});
  return true;
}

}  // namespace Content
