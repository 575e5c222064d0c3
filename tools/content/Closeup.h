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
  float nothingBefore = 0;  // steps; rays begin there

  // At a place, towards another one, with a picture of so many units around that.
  static Eye Towards(Engine::Vector3 place, Engine::Vector3 target, Engine::Vector2 size, float pixels);
};

enum class SkyKind { Day, Morning, Night, Winter };

// What shines by itself (skin=glow) lights its surroundings, too.
struct Studio {
  Engine::Vector3 toLight;   // the lamp that shows the shapes
  float shadowLength = 10;   // so far it casts them
  float closeness = 0.6f;    // what is nearer keeps the sky's light away
  Engine::Vector3 toSun{0};  // that shines in through glass; 0 for none
  float strength = 1;        // of all light
  float depth = 0;           // what lies so far before other things has a line; 0 for a share of its distance
  float line = 1.5f;         // of ink, in pixels
  float skinSize = 1;        // how large stones and planks are
  bool hasSky = false;       // behind everything; else there is nothing
  SkyKind sky = SkyKind::Day;
};

// How a picture shows a model: a figure that looks at us, or, with a sky, all of a scene.
struct Sight {
  Engine::Vector2Int size{0};
  Engine::Vector3 eye{0, 1.1f, 5.2f}, target{0, 0.72f, 0};
  float middle = 0.72f;  // the height that is in the picture's middle
  float pixels = 480;    // to a unit
  bool isScene = false;
  SkyKind sky = SkyKind::Day;
  float strength = 1;        // of the light
  Engine::Vector3 toSun{0};  // that shines through the windows of a hall; 0 outside
};
Engine::Image PaintModel(const Source& model, const Source* shared, const Sight& sight);

Engine::Image PaintCloseup(const Solids& solids, const Eye& eye, const Studio& studio);

}  // namespace Content
