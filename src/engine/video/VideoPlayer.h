// Plays a film, a Theora file without sound, into a texture. It follows game time: what a slow frame missed
// is left out.
#pragma once

#include <future>
#include <memory>
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Files.h"
#include "engine/scene/Component.h"

namespace Engine {

class Texture;

class VideoPlayer : public Component {
 public:
  std::string url;                       // the file
  Event<VideoPlayer&> loopPointReached;  // the film is over

  VideoPlayer();
  ~VideoPlayer() override;

  // From the beginning, once the file is read. One that is missing or no film is never prepared.
  void Play();
  void Pause() { isPlaying = false; }  // its picture stays
  void Stop();
  bool IsPrepared() const { return film != nullptr; }
  bool IsPlaying() const { return isPlaying; }
  double Time() const;       // of the picture that is shown, in seconds
  Texture* Picture() const;  // none before it is prepared

  void Describe(Fields& fields) override;
  void Update() override;

 private:
  class Film;
  std::future<std::optional<Bytes>> reading;
  std::unique_ptr<Film> film;
  bool isPlaying = false;
  double time = 0;
};

}  // namespace Engine
