// Clips move poses and fields of components along keys; the components here play them on their object and
// what is below it. A set of clips is an asset, shared by all who play it, and written like this:
//
//   <animations>
//     <clip name="stand" loops="true">
//       <track field="SpriteRenderer.sprite" every="0.2">Res/Soldier/stand1; Res/Soldier/stand2</track>
//     </clip>
//     <clip name="cheer" length="1" next="stand">
//       <track object="Shadow" field="scale" ease="InOutSine">0: 1 1 1; 0.5: 1.2 1.2 1; 1: 1 1 1</track>
//       <event time="0.5" call="OnCheer" text="loud"/>
//     </clip>
//     <trigger name="won" plays="cheer"/>
//   </animations>
//
// A track moves position, rotation (three angles), scale or active of its object, or a field
// "Component.field". Numbers and colours change smoothly from key to key, along the ease of the track;
// anything else changes at its key. A clip is as long as its last key, unless it says more.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"
#include "engine/scene/Curve.h"

namespace Engine {

class Object;

// Components of the object that plays the clip receive it by OnMessage.
struct ClipEvent {
  float time = 0;
  std::string function, text;
};

struct ClipTrack {
  struct Key {
    float time = 0;
    std::string text;
    Vector4 numbers{0};
    Ref<Asset> asset;  // that the text names, once it was needed
  };
  std::string object, component, field;
  std::vector<Key> keys;
  bool isSmooth = false;  // every key is made of numbers
  Curve ease;
  bool isReported = false;  // that there is nothing to move
};

struct AnimationClip {
  std::string name;
  float length = 0;
  bool loops = false;
  std::string next;  // what follows when it is over; else it stays at its end
  std::vector<ClipTrack> tracks;
  std::vector<ClipEvent> events;
};

class AnimationSet : public Asset {
 public:
  // Throws std::runtime_error with the line of what is wrong.
  static AnimationSet& Parse(std::string_view text);

  AnimationClip* Find(std::string_view clip);

  std::vector<AnimationClip> clips;
  OrderedMap<std::string, std::string> triggers;  // the clips they play

  void VisitAssets(const std::function<void(Asset*)>& visit) const override;
};

// By which a clip may be named instead of its name.
int32_t AnimationHash(std::string_view name);

class ClipPlayer : public Component {
 public:
  Ref<AnimationSet> animations;
  float speed = 1;

  // From a share of its length on. Without one, a clip that runs already goes on, and any other begins. Says
  // whether the set has the clip; otherwise nothing changes.
  bool Play(std::string_view clip, std::optional<float> from = {});
  bool Play(int32_t hash, std::optional<float> from = {});
  void Stop();  // where it is
  bool HasClip(std::string_view clip) const { return Find(clip) != nullptr; }
  bool HasClip(int32_t hash) const { return Find(hash) != nullptr; }
  const AnimationClip* Current() const;  // none before the first one and after Stop
  bool IsPlaying() const;                // and not at its end
  float NormalizedTime() const;          // in lengths of the clip: 2.5 is the middle of its third loop

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  AnimationClip* Find(std::string_view clip) const { return animations ? animations->Find(clip) : nullptr; }
  AnimationClip* Find(int32_t hash) const;
  virtual const AnimationClip* First() const = 0;  // what it plays when its object comes to life

 private:
  friend class Animators;
  struct Playing;
  void Begin(const AnimationClip& clip, double time);
  void Advance();

  std::shared_ptr<Playing> playing;
};

// Plays one clip of the set after the other, beginning with the first.
class Animator : public ClipPlayer {
 public:
  // Plays what the set says for it, or else the clip of that name.
  void SetTrigger(std::string_view trigger);

 protected:
  const AnimationClip* First() const override;
};

// Plays single clips when it is told to, or its default clip by itself.
class Animation : public ClipPlayer {
 public:
  std::string defaultClip;  // else the first of the set
  bool playsAutomatically = true;

  using ClipPlayer::Play;
  bool Play() { return Play(Default() ? Default()->name : ""); }

  void Describe(Fields& fields) override;

 protected:
  const AnimationClip* Default() const;
  const AnimationClip* First() const override { return playsAutomatically ? Default() : nullptr; }
};

}  // namespace Engine
