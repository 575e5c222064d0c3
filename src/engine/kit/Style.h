// What all screens share in their looks: the colours, letter sizes, distances and frames of content/style.xml.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/kit/Palette.h"

namespace Engine {

class Atlas;

struct Style {
  Ref<Atlas> atlas;
  // Names in the atlas, of frames by which code knows a window and a row.
  struct Frames {
    std::string window, row;
  } frames;
  // Of texts, on light ground and on dark.
  Palette parchment{Color(0.1f, 0.1f, 0.1f)}, dark;
  struct Colors {
    Color shade;  // behind a window
  } colors;
  struct Sizes {
    int32_t title = 44, heading = 34, name = 30, value = 30, text = 28, hint = 24, danger = 36, count = 26,
            button = 30, small = 22;
  } sizes;
  struct Distances {
    int32_t margin = 32, gap = 16, padding = 20;  // in windows; between parts; in frames on windows
    int32_t head = 24;                            // for a title on a window's upper edge
    int32_t touch = 84;                           // the least height of what is touched
  } distances;

  // That of the client's content; read when it is first asked for.
  static const Style& Current();
  static void Use(Style style);  // instead of it
  // Throws std::runtime_error for what it does not know.
  static Style Read(std::string_view xml);
};

}  // namespace Engine
