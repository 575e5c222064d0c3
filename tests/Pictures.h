// How alike two pictures are.
#pragma once

#include <algorithm>
#include <cstdlib>

#include "engine/draw/Image.h"

// A processor that draws a part by itself rounds some colours the other way, by one for each thing that lies there.
constexpr int unseenDifference = 6;  // of 255

// The largest of any colour of any pixel.
inline int DifferenceBetween(const Engine::Image& a, const Engine::Image& b) {
  if (a.pixels.size() != b.pixels.size()) return 255;
  int largest = 0;
  for (size_t i = 0; i < a.pixels.size(); i++)
    largest = std::max(largest, std::abs(a.pixels[i] - b.pixels[i]));
  return largest;
}
