// Sounds from recipes. A .sound file has a line for each note, or for several:
//
//   WAVE NOTES START LENGTH LOUDNESS [attack=S] [release=S] [bend=HALFTONES] [soft=HERTZ] [step=S]
//   triangle E5,G5,-,C6 0.00 0.12 0.5 release=0.1 step=0.08
//
// The wave is a sine, triangle, square, saw or noise; a note is such as A4 or C#5, a number of hertz, or -
// for a rest. Times are seconds; notes of one line begin `step` apart. Above `soft`, tones fade. And:
//
//   echo DELAY SHARE      repeats all that came before it
//   loop LENGTH           what sounds on after the length is heard at the beginning, for music that goes
//   round more NAME HALFTONES   another sound, the same but higher
//
// A # at the start of a line makes it a remark.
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
  std::map<std::string, double> options{
      {"attack", 0.005}, {"release", 0.05}, {"bend", 0}, {"soft", 0}, {"step", 0}};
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

void PlayNote(const Note& note, std::vector<double>& samples) {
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

// Two samples become one: what is longer than a call has no tones that would miss them.
std::vector<double> Halve(const std::vector<double>& samples) {
  std::vector<double> halved(samples.size() / 2);
  for (size_t i = 0; i < halved.size(); i++) halved[i] = (samples[2 * i] + samples[2 * i + 1]) / 2;
  return halved;
}

Bytes WriteWav(const std::vector<double>& samples, uint32_t rate) {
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

void Loop(double length, std::vector<double>& samples) {
  size_t end = std::max<size_t>(1, static_cast<size_t>(length * rate));
  for (size_t i = end; i < samples.size(); i++) samples[i % end] += samples[i];
  samples.resize(end);
}

class Recipe {
 public:
  Recipe(const Source& source, double higher) : source(source), higher(std::pow(2, higher / 12)) {}

  Bytes Play() {
    for (const std::string& text : Split(AsText(source.bytes), "\n")) {
      line++;
      parts = Split(text, " \t\r", true);
      if (parts.empty() || parts[0].starts_with('#') || parts[0] == "more") continue;
      if (parts[0] == "echo") {
        Echo(Number(1), std::min(Number(2), 0.9), samples);
      } else if (parts[0] == "loop") {
        Loop(Number(1), samples);
      } else {
        PlayNotes();
      }
    }
    constexpr size_t longCall = size_t{10} * rate;
    return samples.size() > longCall ? WriteWav(Halve(samples), rate / 2) : WriteWav(samples, rate);
  }

 private:
  double Number(size_t index) const {
    std::optional<double> value = index < parts.size() ? ParseDouble(parts[index]) : std::nullopt;
    if (!value || *value < 0 || *value > longest)
      throw Mistake(source, line, "a number of seconds or a share is missing");
    return *value;
  }

  void PlayNotes() {
    Note note;
    note.wave = parts[0];
    constexpr std::string_view waves[] = {"sine", "triangle", "square", "saw", "noise"};
    if (std::find(std::begin(waves), std::end(waves), note.wave) == std::end(waves))
      throw Mistake(source, line, "\"" + note.wave + "\" is no wave");
    note.start = Number(2);
    note.length = Number(3);
    note.loudness = Number(4);
    for (size_t i = 5; i < parts.size(); i++) {
      size_t equals = std::min(parts[i].find('='), parts[i].size());
      auto option = note.options.find(parts[i].substr(0, equals));
      std::optional<double> value =
          equals < parts[i].size() ? ParseDouble(parts[i].substr(equals + 1)) : std::nullopt;
      if (option == note.options.end() || !value || std::abs(*value) > rate)
        throw Mistake(source, line, "\"" + parts[i] + "\" is no option");
      option->second = *value;
    }
    for (const std::string& name : Split(parts[1], ",")) {
      note.hertz = ReadPitch(name) * higher;
      if (name != "-" && !(note.hertz > 0))
        throw Mistake(source, line, "\"" + name + "\" is no note, such as C#5 or 440");
      if (name != "-") PlayNote(note, samples);
      note.start += note.options["step"];
      if (note.start < 0 || note.start > longest) throw Mistake(source, line, "this is too long");
    }
  }

  const Source& source;
  const double higher;
  int line = 0;
  std::vector<std::string> parts;
  std::vector<double> samples;
};

void PlanOne(Plan& plan, const Source& source, const std::string& name, double higher) {
  auto make = [&source, higher](const Product&) { return Recipe(source, higher).Play(); };
  plan.products.push_back({name + ".wav", {&source}, make, "audio", {name}});
}

}  // namespace

bool PlanSound(Plan& plan, const Source& source) {
  if (source.Ending() != "sound") return false;
  PlanOne(plan, source, source.Stem(), 0);
  int line = 0;
  for (const std::string& text : Split(AsText(source.bytes), "\n")) {
    line++;
    std::vector<std::string> parts = Split(text, " \t\r", true);
    if (parts.empty() || parts[0] != "more") continue;
    std::optional<double> higher = parts.size() == 3 ? ParseDouble(parts[2]) : std::nullopt;
    if (!higher || std::abs(*higher) > 48 || !FileInside(".", parts[1]))
      throw Mistake(source, line, "this is not \"more NAME HALFTONES\"");
    PlanOne(plan, source, source.name.substr(0, source.name.rfind('/') + 1) + parts[1], *higher);
  }
  return true;
}

}  // namespace Content
