// What a player of these tests saw, for whoever wants to see it, too.
#pragma once

#include <cmath>
#include <cstdlib>
#include <string>

#include "engine/base/Clock.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"

namespace HotFix_Project {

// PICTURES=folder ./test entry/evenings leaves what the player saw there: a picture every three seconds for
// three minutes, then one a minute, and the last one when something went wrong.
class PictureBook {
 public:
  explicit PictureBook(std::string name) : name(std::move(name)) {
    if (folder) Engine::Loop().Add(Engine::Stage::FrameEnd, {this, &PictureBook::Look});
  }
  ~PictureBook() { Engine::Loop().Remove(Engine::Stage::FrameEnd, {this, &PictureBook::Look}); }
  PictureBook(const PictureBook&) = delete;
  PictureBook& operator=(const PictureBook&) = delete;

  void Keep(const std::string& what) const {
    if (folder)
      Engine::ReplaceFile(Engine::Format("{0}/{1}-{2}.png", {folder, name, what}),
                          Engine::TheScreen().TakePicture().EncodePng());
  }

 private:
  void Look() {
    const double now = Engine::Time().now;
    if (now < next) return;
    const int32_t second = static_cast<int32_t>(now);
    next = now < 180 ? now + 3 : (std::floor(now / 60) + 1) * 60;
    Keep(Engine::Format("{0:00}.{1:00}", {second / 60, second % 60}));
  }
  const char* folder = std::getenv("PICTURES");
  std::string name;
  double next = 0;
};

}  // namespace HotFix_Project
