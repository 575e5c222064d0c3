// Models painted as an eye near them sees them: large figures, and the halls one stands in.
#pragma once

#include "engine/draw/Image.h"
#include "tools/content/Solids.h"

namespace Content {

struct Eye {
  Engine::Vector3 place, right, up, ahead;
  Engine::Vector2 low;  // the picture's left lower corner, one step ahead of the eye
  float pixels;         // to a unit there
  int width, height;

  // At a place, towards another one, with a picture of so many units around that.
  static Eye Towards(Engine::Vector3 place, Engine::Vector3 target, Engine::Vector2 size, float pixels);
};

// What shines by itself (skin=glow) lights its surroundings, too.
struct Studio {
  Engine::Vector3 toLight;   // the lamp that shows the shapes
  float shadowLength = 10;   // so far it casts them
  float closeness = 0.6f;    // what is nearer keeps the sky's light away
  Engine::Vector3 toSun{0};  // that shines in through glass; 0 for none
  float line = 1.5f;         // of ink, in pixels
};

// The figure of a model, which looks at us. The picture shows what is around a height, in so many pixels to a
// unit.
Engine::Image PaintFigure(const Source& model, const Source* shared, Engine::Vector2Int size, float height,
                          float pixels);

Engine::Image PaintCloseup(const Solids& solids, const Eye& eye, const Studio& studio);

}  // namespace Content
