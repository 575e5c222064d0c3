// Sounds and music from recipes. A .sound file has a line for each voice: its instrument, how it is played,
// and after a colon its notes, one after another.
//
//   harp step=0.1 loud=0.5 : E4 G4 - C5+E5:3
//
// A note is such as A4 or C#5, several at once are joined by +, and - is a rest; :3 lasts three steps. Each
// of these may be given, with the usual value here:
//
//   at=0 step=1         when the line begins, and how long a note lasts
//   length=0            how long a note sounds, if not until the next one
//   loud=0.5 swell=0    how loud; the share by which a phrase grows and fades again
//   pan=0               -1 stands at the left
//   attack=1 release=1 ring=1    times what the instrument does by itself
//   bend=0 mute=0       halftones that it slides; seconds after which a hand stops what rings
//   bass=C3 from=C4     see below
//
// The whole sound:
//
//   loudness LUFS       how loud it is, to the ear
//   room SECONDS SHARE  where it sounds
//   loop                what sounds on after the end is heard at the beginning: music that goes round
//   more NAME HALFTONES another sound, the same but higher; with 0 only another name for it
//
// Music has parts. From `beat SECONDS` on, times count beats. `part NAME` begins one, and `play A A+Tune B`
// says in which order they come, and which together. `chords 4 : Dm F/A G7` gives a part chords of four beats
// each; then a note may be a number: 0 is the chord's bass, the first at or above `bass`, and 1, 2, 3... are
// its notes upward, beginning at or above `from`. Nobody plays a part twice exactly alike.
//
// A # at the start of a line makes it a remark.
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Text.h"
#include "tools/content/Mastering.h"
#include "tools/content/Plan.h"

namespace Content {

using namespace Engine;

namespace {

constexpr double longest = 300;  // seconds
constexpr std::string_view halftones = "C D EF G A B";

// Halftones above C0; A4, with 440 hertz, has 57.
std::optional<int> ReadPitch(std::string_view text) {
  size_t halftone = halftones.find(text.empty() ? ' ' : text[0]);
  if (text.empty() || text[0] == ' ' || halftone == halftones.npos) return std::nullopt;
  text.remove_prefix(1);
  if (text.starts_with('#')) halftone++, text.remove_prefix(1);
  std::optional<int32_t> octave = ParseInt32(text);
  if (!octave || *octave < 0 || *octave > 9) return std::nullopt;
  return *octave * 12 + static_cast<int>(halftone);
}

struct Chord {
  double start = 0;
  int bass = 0;            // 0 to 11
  std::vector<int> notes;  // the same, without an octave

  // The first at or above a pitch, or one of those after it.
  int Above(int from, int count) const {
    for (int pitch = from;; pitch++)
      if (std::ranges::find(notes, pitch % 12) != notes.end() && count-- <= 1) return pitch;
  }
  int Bass(int from) const { return from + (bass - from % 12 + 12) % 12; }
};

// Such as C, F/A, Dm7 or Gsus4.
std::optional<Chord> ReadChord(const std::string& text) {
  static const std::map<std::string_view, std::vector<int>> kinds{
      {"", {0, 4, 7}},         {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
      {"maj7", {0, 4, 7, 11}}, {"sus4", {0, 5, 7}}, {"sus2", {0, 2, 7}},  {"5", {0, 7}}};
  std::string_view name = text;
  size_t slash = std::min(name.find('/'), name.size()), letter = name.starts_with('#') ? 0 : 1;
  if (letter < slash && name[letter] == '#') letter++;
  auto root = ReadPitch(std::string(name.substr(0, letter)) + "0");
  auto bass = slash < name.size() ? ReadPitch(std::string(name.substr(slash + 1)) + "0") : root;
  auto kind = kinds.find(name.substr(std::min(letter, slash), slash - std::min(letter, slash)));
  if (!root || !bass || kind == kinds.end()) return std::nullopt;
  Chord chord{0, *bass, {}};
  for (int step : kind->second) chord.notes.push_back((*root + step) % 12);
  return chord;
}

struct Voice {
  int line = 0;
  double beat = 1;
  std::string instrument;
  std::map<std::string, double> options{
      {"at", 0},      {"step", 1}, {"length", 0}, {"loud", 0.5}, {"swell", 0}, {"pan", 0},  {"attack", 1},
      {"release", 1}, {"ring", 1}, {"bend", 0},   {"mute", 0},   {"bass", 36}, {"from", 48}};
  std::vector<std::string> notes;

  double Option(const char* name) const { return options.at(name); }
};

struct Part {
  std::vector<Chord> chords;
  std::vector<Voice> voices;
  double length = 0;  // seconds
};

class Recipe {
 public:
  Recipe(const Source& source, double higher) : source(source), higher(higher) {}

  Bytes Make() {
    for (const std::string& text : Split(AsText(source.bytes), "\n")) {
      line++;
      words = Split(text, " \t\r", true);
      if (!words.empty() && !words[0].starts_with('#') && words[0] != "more") Read();
    }
    if (!isPlayed) PlayTogether("");
    if (roomShare > 0) AddRoom(roomSeconds, roomShare, sound);
    const size_t end = static_cast<size_t>(time * soundRate);
    if (isLoop && end > 0) GoRound(end);
    Level();
    constexpr size_t longCall = size_t{10} * soundRate;
    return WriteOgg(sound, sound.left.size() > longCall ? 64'000 : 48'000);
  }

 private:
  [[noreturn]] void Fail(const std::string& what) const { throw Mistake(source, line, what); }

  double Number(size_t index, double least, double most) const {
    std::optional<double> value = index < words.size() ? ParseDouble(words[index]) : std::nullopt;
    if (!value || *value < least || *value > most)
      Fail(Format("a number from {0} to {1} is missing", {least, most}));
    return *value;
  }

  void Read() {
    const std::string& word = words[0];
    if (word == "beat") {
      beat = Number(1, 0.05, 10);
    } else if (word == "part") {
      part = words.size() == 2 ? words[1] : "";
      if (part.empty() || !parts.emplace(part, Part()).second) Fail("a part needs a name of its own");
    } else if (word == "chords") {
      ReadChords();
    } else if (word == "play") {
      for (size_t i = 1; i < words.size(); i++) PlayTogether(words[i]);
      isPlayed = true;
    } else if (word == "loudness") {
      loudness = Number(1, -60, -6);
    } else if (word == "room") {
      roomSeconds = Number(1, 0.1, 10);
      roomShare = Number(2, 0, 1);
    } else if (word == "loop") {
      isLoop = true;
    } else {
      ReadVoice();
    }
  }

  size_t Colon() const {
    size_t colon = static_cast<size_t>(std::ranges::find(words, ":") - words.begin());
    if (colon + 1 >= words.size()) Fail("there are no notes after a \":\"");
    return colon;
  }

  void ReadChords() {
    Part& current = parts[part];
    double each = Number(1, 0.01, 100) * beat, start = 0;
    for (size_t i = Colon() + 1; i < words.size(); i++) {
      if (words[i] == "|") continue;
      std::optional<Chord> chord = ReadChord(words[i]);
      if (!chord) Fail("\"" + words[i] + "\" is no chord, such as Dm or F/A");
      chord->start = start;
      current.chords.push_back(*chord);
      start += each;
    }
    current.length = std::max(current.length, start);
  }

  void ReadVoice() {
    Voice voice{line, beat, words[0]};
    if (!HasInstrument(voice.instrument)) Fail("\"" + voice.instrument + "\" is no instrument");
    const size_t colon = Colon();
    for (size_t i = 1; i < colon; i++) {
      size_t equals = std::min(words[i].find('='), words[i].size());
      auto option = voice.options.find(words[i].substr(0, equals));
      std::string text = words[i].substr(std::min(equals + 1, words[i].size()));
      std::optional<double> value = ParseDouble(text);
      if (std::optional<int> pitch = ReadPitch(text)) value = *pitch;
      if (option == voice.options.end() || !value || std::abs(*value) > longest)
        Fail("\"" + words[i] + "\" is no option");
      option->second = *value;
    }
    double steps = 0;
    for (size_t i = colon + 1; i < words.size(); i++) {
      if (words[i] == "|") continue;
      voice.notes.push_back(words[i]);
      steps += Steps(words[i]);
    }
    double end = (voice.Option("at") + steps * voice.Option("step")) * beat;
    if (voice.Option("step") < 0 || voice.Option("at") < 0 || end > longest) Fail("this is too long");
    Part& current = parts[part];
    if (current.chords.empty()) current.length = std::max(current.length, end);
    current.voices.push_back(std::move(voice));
  }

  double Steps(const std::string& note) const {
    size_t colon = note.find(':');
    if (colon == note.npos) return 1;
    std::optional<double> steps = ParseDouble(note.substr(colon + 1));
    if (!steps || *steps <= 0 || *steps > longest) Fail("\"" + note + "\" lasts no number of steps");
    return *steps;
  }

  // The first one's length is that of all.
  void PlayTogether(const std::string& names) {
    double length = 0;
    for (const std::string& name : Split(names, "+")) {
      auto found = parts.find(name);
      if (found == parts.end()) Fail("there is no part \"" + name + "\"");
      if (length == 0) length = found->second.length;
      for (const Voice& voice : found->second.voices) PlayVoice(found->second, voice);
    }
    time += length;
    if (time > longest) Fail("this is too long");
  }

  void PlayVoice(const Part& from, const Voice& voice) {
    const int here = std::exchange(line, voice.line);
    double steps = 0, at = voice.Option("at"), step = voice.Option("step");
    for (const std::string& note : voice.notes) steps += Steps(note);
    double gone = 0;
    for (const std::string& text : voice.notes) {
      double count = Steps(text);
      Note note;
      note.start = (at + gone * step) * voice.beat;
      note.length = (voice.Option("length") > 0 ? voice.Option("length") : count * step) * voice.beat;
      // A phrase is loudest after two thirds of it.
      double place = steps > 0 ? gone / steps : 0;
      double rise = place < 0.66 ? place / 0.66 : (1 - place) / 0.34;
      note.loudness = voice.Option("loud") * (1 - voice.Option("swell") * (1 - rise));
      note.pan = voice.Option("pan");
      note.attack = voice.Option("attack");
      note.release = voice.Option("release");
      note.ring = voice.Option("ring");
      note.bend = voice.Option("bend");
      note.mute = voice.Option("mute");
      for (const std::string& name : Split(text.substr(0, text.find(':')), "+"))
        if (name != "-") PlayNote(from, voice, name, note);
      gone += count;
    }
    line = here;
  }

  void PlayNote(const Part& from, const Voice& voice, const std::string& name, Note note) {
    std::optional<int> pitch = ReadPitch(name);
    std::optional<int32_t> number = ParseInt32(name);
    if (number && *number >= 0 && !from.chords.empty()) {
      const Chord* chord = &from.chords[0];
      for (const Chord& next : from.chords)
        if (next.start <= note.start + 0.001) chord = &next;
      pitch = *number == 0 ? chord->Bass(static_cast<int>(voice.Option("bass")))
                           : chord->Above(static_cast<int>(voice.Option("from")), *number);
    }
    if (!pitch) Fail("\"" + name + "\" is no note, such as C#5");
    note.hertz = 440 * std::pow(2, (*pitch + higher - 57) / 12);
    note.start += time;
    if (isPlayed || time > 0 || parts.size() > 1) Loosen(note);
    Play(voice.instrument, note, sound);
  }

  // As hands do: a few thousandths of a second too late, and never equally strong.
  void Loosen(Note& note) {
    auto chance = [this] {
      return static_cast<double>((seed = seed * 1664525 + 1013904223) >> 8) / (1 << 24);
    };
    note.start += chance() * 0.018;
    note.loudness *= 0.86 + 0.28 * chance();
  }

  void GoRound(size_t end) {
    for (std::vector<float>* channel : {&sound.left, &sound.right}) {
      for (size_t i = end; i < channel->size(); i++) (*channel)[i % end] += (*channel)[i];
      channel->resize(end);
    }
  }

  void Level() {
    float strength = static_cast<float>(std::pow(10, (loudness - MeasureLoudness(sound)) / 20)), peak = 0;
    for (std::vector<float>* channel : {&sound.left, &sound.right})
      for (float& sample : *channel) peak = std::max(peak, std::abs(sample *= strength));
    if (peak > 0.98f) Fail(Format("this is {0} times louder than a file can hold", {peak}));
    if (isLoop) return;
    size_t end = sound.left.size();
    while (end > 1 && std::max(std::abs(sound.left[end - 1]), std::abs(sound.right[end - 1])) < 0.0004f)
      end--;
    sound.left.resize(end);
    sound.right.resize(end);
  }

  const Source& source;
  const double higher;  // halftones
  int line = 0;
  std::vector<std::string> words;
  std::map<std::string, Part> parts{{"", Part()}};
  std::string part;
  double beat = 1, time = 0, loudness = -24, roomSeconds = 0, roomShare = 0;
  bool isPlayed = false, isLoop = false;
  uint32_t seed = 1;
  Stereo sound;
};

void PlanOne(Plan& plan, const Source& source, const std::string& name, double higher) {
  auto make = [&source, higher](const Product&) { return Recipe(source, higher).Make(); };
  plan.products.push_back({name + ".ogg", {&source}, make, "audio", {name}});
}

}  // namespace

bool PlanSound(Plan& plan, const Source& source) {
  if (source.Ending() != "sound") return false;
  const size_t first = plan.products.size();
  PlanOne(plan, source, source.Stem(), 0);
  int line = 0;
  for (const std::string& text : Split(AsText(source.bytes), "\n")) {
    line++;
    std::vector<std::string> parts = Split(text, " \t\r", true);
    if (parts.empty() || parts[0] != "more") continue;
    std::optional<double> higher = parts.size() == 3 ? ParseDouble(parts[2]) : std::nullopt;
    if (!higher || std::abs(*higher) > 48 || !FileInside(".", parts[1]))
      throw Mistake(source, line, "this is not \"more NAME HALFTONES\"");
    const std::string name = source.name.substr(0, source.name.rfind('/') + 1) + parts[1];
    if (*higher == 0)
      plan.products[first].paths.push_back(name);
    else
      PlanOne(plan, source, name, *higher);
  }
  return true;
}

}  // namespace Content
