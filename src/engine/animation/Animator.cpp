/*
 * Reads sets of clips from XML and plays them on objects. Parsing turns each track into keys with
 * rising times and keeps numbers beside the text where the whole track has them. Beginning a clip
 * binds its tracks to fields of living objects. In each frame a player moves its time on, writes
 * the fields, raises the events it has passed and only then goes over to a following clip. The
 * state of one run sits behind a shared pointer, so a handler may stop or restart the player while
 * that run is still being worked on.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <pugixml.hpp>

#include "engine/assets/AssetKinds.h"
#include "engine/assets/Resources.h"
#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Loop.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

constexpr double rounding = 1e-6;  // sums of frame times miss the round figure by a little

// Finds what the text of a key names.
class KeySource : public FieldSource {
 public:
  // Without a slot it serves only kinds that look up no asset, such as a colour, because FindAsset
  // reads through the pointer.
  explicit KeySource(Ref<Asset>* found = nullptr, const Object* from = nullptr) : found(found), from(from) {}
  Object* FindObject(std::string_view path) const override { return from ? from->FindChild(path) : nullptr; }
  // The slot is the Ref inside the key, so showing the key again loads nothing, unless the asset
  // is gone or does not fit what the field asks for.
  Asset* FindAsset(std::string_view path, AssetTest fits) const override {
    if (!*found || !fits(**found)) *found = Resources::LoadAny(path, fits);
    return *found;
  }

 private:
  Ref<Asset>* found;
  const Object* from;
};

// Numbers as a field of that kind takes them.
using WriteNumbers = void (*)(void* value, const Vector4& numbers);

// The general form serves the vectors, which are built from a Vector4 and drop the components they
// lack.
template <class T>
void Write(void* value, const Vector4& n) {
  *static_cast<T*>(value) = T(n);
}
// Between two keys a whole number passes through fractions: 2.5 is written as 2 and 3.5 as 4.
template <>
void Write<int32_t>(void* value, const Vector4& n) {
  *static_cast<int32_t*>(value) = SaturateToInt32(RoundHalfToEven(n.x));
}
template <>
void Write<float>(void* value, const Vector4& n) {
  *static_cast<float*>(value) = n.x;
}
template <>
void Write<Color>(void* value, const Vector4& n) {
  *static_cast<Color*>(value) = {n.x, n.y, n.z, n.w};
}
// The keys hold angles, and Show mixes those before they become a rotation. Halfway from 350 to 10
// is therefore 180, the long way round.
template <>
void Write<Quaternion>(void* value, const Vector4& n) {
  *static_cast<Quaternion*>(value) = FromEuler(Vector3(n));
}

// Kinds are told apart by address. For a kind that is not listed there is no writer, and the field
// then takes the text of its keys.
WriteNumbers NumbersFor(const FieldKind* kind) {
  static const std::pair<const FieldKind*, WriteNumbers> writers[] = {
      {&FieldKindOf<int32_t>(), Write<int32_t>},      {&FieldKindOf<float>(), Write<float>},
      {&FieldKindOf<Vector2>(), Write<Vector2>},      {&FieldKindOf<Vector3>(), Write<Vector3>},
      {&FieldKindOf<Vector4>(), Write<Vector4>},      {&FieldKindOf<Color>(), Write<Color>},
      {&FieldKindOf<Quaternion>(), Write<Quaternion>}};
  for (auto [known, write] : writers)
    if (known == kind) return write;
  return nullptr;
}

// What an object itself has to be moved.
struct ObjectField {
  const char* name;
  WriteNumbers write;
  FieldKind kind;
};

// The value of this field is the object itself. Text that is no truth value counts as true.
void ReadActive(const Field& field, std::string_view text, const FieldSource&) {
  static_cast<Object*>(field.value)->SetActive(ParseBool(text).value_or(true));
}

// Aim hands the object over as the value, so these functions cast it back. `active` has no number
// writer and goes by its text, even where its keys are numbers.
const ObjectField objectFields[] = {
    {"position",
     [](void* o, const Vector4& n) { static_cast<Object*>(o)->SetLocalPosition(Vector3(n)); },
     {}},
    {"rotation", [](void* o, const Vector4& n) { static_cast<Object*>(o)->SetLocalAngles(Vector3(n)); }, {}},
    {"scale", [](void* o, const Vector4& n) { static_cast<Object*>(o)->SetLocalScale(Vector3(n)); }, {}},
    {"active", nullptr, {ReadActive, nullptr, nullptr}},
};

// Reads the numbers of a key, or its colour. False: it is something else.
bool ReadNumbers(std::string_view text, Vector4& numbers, size_t& count) {
  if (text.starts_with('#')) {
    Color color;
    // The kind writes through the pointer in the field, here to the local colour.
    FieldKindOf<Color>().read({"", nullptr, &color, {}}, text, KeySource());
    numbers = {color.r, color.g, color.b, color.a};
    count = 4;
    return true;
  }
  std::vector<std::string> parts = Split(text, " ", true);
  count = parts.size();
  // Text without parts or with more than four cannot fill a Vector4, so the key counts as text.
  if (count == 0 || count > 4) return false;
  for (size_t i = 0; i < count; i++) {
    std::optional<double> number = ParseDouble(parts[i]);
    if (!number) return false;
    numbers[i] = static_cast<float>(*number);
  }
  return true;
}

// The text is only viewed and must outlive the reader. What is read stays in here until all of it
// has succeeded.
class ClipReader {
 public:
  explicit ClipReader(std::string_view text) : text(text) {}

  std::vector<AnimationClip> clips;
  OrderedMap<std::string, std::string> triggers;

  void Read() {
    pugi::xml_document document;
    pugi::xml_parse_result parsed = document.load_buffer(text.data(), text.size());
    if (!parsed) Fail(parsed.offset, parsed.description());
    for (pugi::xml_node element : document.document_element()) {
      try {
        ReadElement(element);
      } catch (const std::exception& mistake) {
        // The functions below throw without a place. The offset is that of the top element, so a
        // bad key is reported at the line where its clip begins.
        Fail(element.offset_debug(), mistake.what());
      }
    }
  }

 private:
  [[noreturn]] void Fail(ptrdiff_t offset, const std::string& mistake) const {
    size_t end = std::clamp<ptrdiff_t>(offset, 0, static_cast<ptrdiff_t>(text.size()));
    ptrdiff_t line = 1 + std::count(text.begin(), text.begin() + end, '\n');
    throw std::runtime_error("line " + ToText(static_cast<int64_t>(line)) + ": " + mistake);
  }

  static void Refuse(pugi::xml_node element) {
    throw std::runtime_error("<" + std::string(element.name()) + "> is not known here");
  }

  // A missing attribute gives `otherwise`; one that is no number or is below zero throws.
  static float NumberOf(pugi::xml_node element, const char* name, float otherwise) {
    pugi::xml_attribute attribute = element.attribute(name);
    if (!attribute) return otherwise;
    std::optional<double> number = ParseDouble(attribute.value());
    if (!number || *number < 0) throw std::runtime_error(std::string(name) + " is no positive number");
    return static_cast<float>(*number);
  }

  void ReadElement(pugi::xml_node element) {
    std::string_view kind = element.name();
    if (kind == "trigger") {
      triggers.Set(element.attribute("name").value(), element.attribute("plays").value());
      return;
    }
    if (kind != "clip") Refuse(element);
    AnimationClip clip;
    clip.name = element.attribute("name").value();
    if (clip.name.empty()) throw std::runtime_error("A clip needs a name");
    clip.loops = element.attribute("loops").as_bool();
    clip.next = element.attribute("next").value();
    for (pugi::xml_node part : element) {
      if (part.name() == std::string_view("track")) {
        clip.tracks.push_back(ReadTrack(part, clip.length));
      } else if (part.name() == std::string_view("event")) {
        clip.events.push_back(
            {NumberOf(part, "time", 0), part.attribute("call").value(), part.attribute("text").value()});
        clip.length = std::max(clip.length, clip.events.back().time);
      } else {
        Refuse(part);
      }
    }
    // The length gathered from tracks and events is only the default. A written one replaces it
    // even when it is shorter: with a last key at 2 and a length of 1 the clip ends at 1.
    clip.length = NumberOf(element, "length", clip.length);
    clips.push_back(std::move(clip));
  }

  static ClipTrack ReadTrack(pugi::xml_node element, float& length) {
    ClipTrack track;
    track.object = element.attribute("object").value();
    std::string field = element.attribute("field").value();
    size_t dot = field.find('.');
    // Only the first dot divides. Without one the component stays empty, by which Aim knows that
    // the object itself is meant.
    if (dot != field.npos) track.component = field.substr(0, dot);
    track.field = field.substr(dot == field.npos ? 0 : dot + 1);
    if (element.attribute("ease")) track.ease = Curve::Parse(element.attribute("ease").value());

    float every = NumberOf(element, "every", 0);
    size_t numberCount = 0;
    track.isSmooth = true;
    for (const std::string& item : Split(element.text().get(), ";")) {
      std::string_view value = Trim(item);
      if (value.empty()) continue;
      ClipTrack::Key key;
      // With steps the time follows from the place in the list: at every 0.2 the third key stands
      // at 0.4. A step of 0 means that each key brings its own time.
      key.time = every * static_cast<float>(track.keys.size());
      if (every == 0) {
        size_t colon = value.find(':');
        std::optional<double> time = ParseDouble(value.substr(0, colon));
        if (colon == value.npos || !time) throw std::runtime_error("A key is written \"time: value\"");
        key.time = static_cast<float>(*time);
        value = Trim(value.substr(colon + 1));
      }
      // Show searches the keys by halving and divides by the distance of two neighbours, so times
      // must rise and may not be equal.
      if (!track.keys.empty() && key.time <= track.keys.back().time)
        throw std::runtime_error("Keys stand in the order of their times");
      size_t count = 0;
      // One key that is no number, or has another count of numbers than the one before, turns the
      // whole track to text. The flag never comes back, so the counts no longer matter after that.
      track.isSmooth = track.isSmooth && ReadNumbers(value, key.numbers, count) &&
                       (track.keys.empty() || count == numberCount);
      numberCount = count;
      // The text is kept for smooth tracks too, since the field may turn out to have no number
      // writer.
      key.text = value;
      track.keys.push_back(std::move(key));
    }
    if (track.keys.empty()) throw std::runtime_error("The track of \"" + field + "\" has no keys");
    // The last key of a stepped track is held for its own step: two keys at every 0.2 make a
    // length of 0.4. Otherwise a loop would jump past it.
    length = std::max(length, track.keys.back().time + every);
    return track;
  }

  std::string_view text;
};

}  // namespace

AnimationSet& AnimationSet::Parse(std::string_view text) {
  ClipReader reader(text);
  reader.Read();
  // The set is made only after the reading, so broken text leaves no half-filled asset behind.
  AnimationSet& set = *new AnimationSet;
  set.clips = std::move(reader.clips);
  set.triggers = std::move(reader.triggers);
  return set;
}

AnimationClip* AnimationSet::Find(std::string_view name) {
  for (AnimationClip& clip : clips)
    if (clip.name == name) return &clip;
  return nullptr;
}

// A key has its asset only once it was shown, so those not needed so far are not visited.
void AnimationSet::VisitAssets(const std::function<void(Asset*)>& visit) const {
  for (const AnimationClip& clip : clips)
    for (const ClipTrack& track : clip.tracks)
      for (const ClipTrack::Key& key : track.keys)
        if (key.asset) visit(key.asset);
}

int32_t AnimationHash(std::string_view name) {
  uint32_t hash = 2166136261u;  // FNV-1a
  // The cast keeps bytes above 127 the same where char is signed, and the unsigned product wraps
  // around as the hash wants it.
  for (char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619u;
  return static_cast<int32_t>(hash);
}

// One run of one clip. `clip` and the tracks point into the vectors of `set`, so ask whether `set`
// is still there before touching them, and do not change its clips during a run.
struct ClipPlayer::Playing {
  // What a track moves here.
  struct Target {
    ClipTrack* track;
    Ref<Referable> owner;
    Component* component;  // none when it is the object itself
    Field field;
    WriteNumbers write;                     // none: by the text of the key
    const ClipTrack::Key* shown = nullptr;  // the last one written by its text
  };

  Ref<AnimationSet> set;
  const AnimationClip* clip;
  std::vector<Target> targets;
  double time = 0;           // since the clip began, with all its loops
  // Starting below zero lets an event at time 0 be raised in the first frame.
  double eventsRaised = -1;  // up to this time
  double seenAt = Time().now;

  // A looping clip is never over. With a length of 1, a time of 0.9999999 already counts as the
  // end.
  bool IsOver() const { return !clip->loops && time + rounding >= clip->length; }
  bool Aim(Target& target, Object& from);
  void Show(Object& from);
  // Raises what happens until now; a handler may stop, change or destroy anything.
  static void RaiseEvents(std::shared_ptr<Playing> playing, Object& object);
};

// Binds a track to what it moves, looking from the player's object downwards. False means that
// there is nothing to move, and Begin then leaves the track out.
bool ClipPlayer::Playing::Aim(Target& target, Object& from) {
  ClipTrack& track = *target.track;
  Object* object = track.object.empty() ? &from : from.FindChild(track.object);
  if (!object) return false;
  if (track.component.empty()) {
    for (const ObjectField& field : objectFields) {
      // A pose can only be written from numbers, so a track of text finds nothing here.
      if (track.field != field.name || (field.write && !track.isSmooth)) continue;
      target.owner = object;
      target.component = nullptr;
      target.field = {field.name, &field.kind, object, {}};
      target.write = field.write;
      return true;
    }
    return false;
  }
  const ComponentType* type = FindComponentType(track.component);
  for (Component* component : object->Components()) {
    // The type must be the very same; a component of a derived type is passed over. The first
    // match decides, even if it lacks the field.
    if (&component->Type() != type) continue;
    Fields fields;
    component->Describe(fields);
    const Field* field = fields.Find(track.field);
    if (!field) return false;
    target.owner = component;
    target.component = component;
    // The field is copied because the list is local, while its value points into the component.
    target.field = *field;
    target.write = track.isSmooth ? NumbersFor(field->kind) : nullptr;
    return true;
  }
  return false;
}

void ClipPlayer::Playing::Show(Object& from) {
  // A loop of length 1 shows 0.5 at the time 2.5; any other clip stays at its end.
  double inLoop =
      clip->loops && clip->length > 0 ? std::fmod(time, clip->length) : std::min<double>(time, clip->length);
  float now = static_cast<float>(inLoop);
  for (Target& target : targets) {
    if (!target.owner) continue;
    std::vector<ClipTrack::Key>& keys = target.track->keys;
    // Finds the first key after now; the one before it is in force. The small addition lets a key
    // at 0.2 count as reached at 0.199995. Before the first key, that one is shown already.
    auto next = std::upper_bound(keys.begin(), keys.end(), now + 1e-5f,
                                 [](float time, const ClipTrack::Key& key) { return time < key.time; });
    ClipTrack::Key& key = next == keys.begin() ? *next : *(next - 1);
    if (target.write) {
      Vector4 numbers = key.numbers;
      if (next != keys.begin() && next != keys.end()) {
        // With keys at 0 and 0.5 and now at 0.25 the share is 0.5, which the ease then bends.
        float share = target.track->ease.At((now - key.time) / (next->time - key.time));
        numbers += (next->numbers - numbers) * share;
      }
      target.write(target.field.value, numbers);
    } else {
      // A text is read only when its key changes, so what other code writes to the field in the
      // meantime stays until the next key.
      if (std::exchange(target.shown, &key) == &key) continue;
      try {
        target.field.kind->read(target.field, key.text, KeySource(&key.asset, &from));
      } catch (...) {
        LogCallbackException("An animation");
        // Gives up this target for the rest of the run, or the same mistake could be logged again
        // at later keys.
        target.owner = nullptr;
        continue;
      }
    }
    if (target.component) target.component->OnFieldsAnimated();
  }
}

void ClipPlayer::Playing::RaiseEvents(std::shared_ptr<Playing> playing, Object& object) {
  const AnimationClip& clip = *playing->clip;
  double after = playing->eventsRaised;
  double until = clip.loops ? playing->time : std::min<double>(playing->time, clip.length);
  // Noted before any handler runs. Since the rounding is part of it, an event at 0.5 that was
  // raised at 0.4999999 does not come again in the next frame.
  playing->eventsRaised = until += rounding;
  if (clip.events.empty()) return;
  Ref<Object> receiver = &object;
  // Goes back to the beginning of the loop in which the last raising ended: after 1.9 with a
  // length of 1 it starts at 1.
  double loop =
      clip.loops && clip.length > 0 ? std::floor(std::max(after, 0.0) / clip.length) * clip.length : 0;
  // A long frame may span several loops. With length 1 and an event at 0.5, going from 0.2 to 2.6
  // raises it for 0.5, 1.5 and 2.5. Within a loop, events come in the order they are written, not
  // by time.
  do {
    for (size_t i = 0; playing->set && i < clip.events.size(); i++) {
      // Copied, because a handler may destroy the set that holds the strings.
      ClipEvent event = clip.events[i];
      double time = loop + event.time;
      if (time <= after || time > until) continue;
      // Handlers may add or remove components, so a copy of the list is walked, and its Refs show
      // which ones are gone.
      for (const Ref<Component>& component :
           std::vector<Ref<Component>>(object.Components().begin(), object.Components().end()))
        if (component)
          Guarded("An animation event", [&] { component->OnMessage(event.function, event.text); });
      if (!receiver) return;
    }
    loop += clip.length;
  } while (playing->set && clip.loops && clip.length > 0 && loop <= until);
}

class Animators {
 public:
  Animators() { Loop().Add(Stage::Animators, {this, &Animators::RunFrame}); }

  void Add(ClipPlayer& player) { live.emplace_back(&player); }
  // Leaves a hole instead of erasing, because a player may be disabled while RunFrame walks the
  // list by index.
  void Remove(ClipPlayer& player) { std::replace(live.begin(), live.end(), Ref(&player), Ref<ClipPlayer>()); }

 private:
  void RunFrame() {
    // The size is asked anew each time, so a player added by a handler still runs in this frame.
    for (size_t i = 0; i < live.size(); i++)
      if (Ref<ClipPlayer> player = live[i]) Guarded("An animator", [&] { player->Advance(); });
    std::erase_if(live, [](const Ref<ClipPlayer>& player) { return !player; });
  }

  std::vector<Ref<ClipPlayer>> live;
};

namespace {
constinit Global<Animators> animators;
}

AnimationClip* ClipPlayer::Find(int32_t hash) const {
  if (!animations) return nullptr;
  for (AnimationClip& clip : animations->clips)
    if (AnimationHash(clip.name) == hash) return &clip;
  return nullptr;
}

// Once the set is gone, the pointer to the clip leads nowhere, so nothing is current.
const AnimationClip* ClipPlayer::Current() const { return playing && playing->set ? playing->clip : nullptr; }

bool ClipPlayer::IsPlaying() const { return Current() && !playing->IsOver(); }

float ClipPlayer::NormalizedTime() const {
  const AnimationClip* clip = Current();
  return clip && clip->length > 0 ? static_cast<float>(playing->time / clip->length) : 0;
}

bool ClipPlayer::Play(std::string_view name, std::optional<float> from) {
  const AnimationClip* clip = Find(name);
  if (!clip) return false;
  if (!from && clip == Current() && IsPlaying()) return true;
  Begin(*clip, from.value_or(0) * clip->length);
  // Events up to the starting point count as raised: from 0.5 with a length of 2, those until 1
  // are skipped. A start at 0 still raises an event at 0.
  if (playing->time > 0) playing->eventsRaised = playing->time;
  return true;
}

bool ClipPlayer::Play(int32_t hash, std::optional<float> from) {
  const AnimationClip* clip = Find(hash);
  return clip && Play(clip->name, from);
}

// The fields keep what was last written. A run that is raising events goes on with those due in
// this frame, as it holds its own pointer.
void ClipPlayer::Stop() { playing = nullptr; }

void ClipPlayer::Begin(const AnimationClip& clip, double time) {
  playing = std::make_shared<Playing>();
  playing->set = animations;
  playing->clip = &clip;
  playing->time = time;
  // The clip is looked up again to get at it for writing: keys keep their loaded assets, and
  // tracks remember that they were reported.
  for (ClipTrack& track : Find(clip.name)->tracks) {
    Playing::Target target{&track, {}, nullptr, {}, nullptr};
    if (playing->Aim(target, object)) {
      // The mark is in the shared set, so a track is reported once and not by each player.
      playing->targets.push_back(std::move(target));
    } else if (!std::exchange(track.isReported, true)) {
      LogWarning("The clip \"" + clip.name + "\" of \"" + animations->path + "\" finds no " +
                 track.component + "." + track.field + " at \"" + object.Path() + "/" + track.object + "\"");
    }
  }
}

void ClipPlayer::Advance() {
  if (!Current()) return;
  std::shared_ptr<Playing> now = playing;
  now->time += (Time().now - std::exchange(now->seenAt, Time().now)) * speed;
  now->Show(object);
  Ref<ClipPlayer> self = this;
  Playing::RaiseEvents(now, object);
  // A handler may have destroyed the player, begun another clip or stopped this one. `self` is
  // asked first, since the other questions read members.
  if (!self || playing != now || !Current() || !now->IsOver() || now->clip->next.empty()) return;
  const AnimationClip* next = Find(now->clip->next);
  if (!next) return;
  // The time beyond the end goes to the next clip: 1.02 with a length of 1 begins it at 0.02. Its
  // events are not marked as raised, so one at 0 still comes.
  Begin(*next, std::max(now->time - now->clip->length, 0.0));
  // Shown at once, or this frame would still be left with the end of the old clip.
  playing->Show(object);
}

void ClipPlayer::Describe(Fields& fields) {
  fields("animations", animations);
  fields("speed", speed);
}

void ClipPlayer::OnEnable() {
  animators->Add(*this);
  if (playing) {
    // The time spent disabled must not count as played.
    playing->seenAt = Time().now;
  } else if (const AnimationClip* first = First()) {
    Begin(*first, 0);
  }
}

void ClipPlayer::OnDisable() {
  // When the program ends, the list may be gone before the last player.
  if (animators.Exists()) animators->Remove(*this);
  // An object that is shown again begins again; a player that was only disabled goes on.
  if (!object.IsActiveInScene()) playing = nullptr;
}

void Animator::SetTrigger(std::string_view trigger) {
  const std::string* clip = animations ? animations->triggers.Find(std::string(trigger)) : nullptr;
  // The 0 makes a clip begin again even while it is running. A name the set does not have changes
  // nothing.
  Play(clip ? *clip : trigger, 0);
}

const AnimationClip* Animator::First() const {
  return animations && !animations->clips.empty() ? &animations->clips[0] : nullptr;
}

const AnimationClip* Animation::Default() const {
  // A default name that the set lacks gives none, not the first clip.
  if (!defaultClip.empty()) return Find(defaultClip);
  return animations && !animations->clips.empty() ? &animations->clips[0] : nullptr;
}

void Animation::Describe(Fields& fields) {
  ClipPlayer::Describe(fields);
  fields("defaultClip", defaultClip);
  fields("playsAutomatically", playsAutomatically);
}

// Without `extern` a constant would be local to this file, and no other could register it.
extern const AssetKind animationKind{nullptr, [](AssetFile& file) -> std::vector<Asset*> {
                                       return {&AnimationSet::Parse(AsText(file.bytes))};
                                     }};

}  // namespace Engine
