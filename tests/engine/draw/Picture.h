// A picture of 64 by 48 pixels, whose middle is the origin and in which a unit is a pixel.
#pragma once

#include <gtest/gtest.h>

#include <cstdio>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"

namespace Engine {

// White has no values here because it is what a Color starts as.
constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, white;

class Picture : public testing::Test {
 protected:
  Picture() {
    Time().UseManual();
    TheDevice().screenWidth = 64;
    TheDevice().screenHeight = 48;
    camera = &AddCamera();
  }
  ~Picture() override { ResetGlobals(); }

  Camera& AddCamera(float depth = 0) {
    Camera& camera = Object::Create("Camera").Add<Camera>();
    camera.object.SetPosition({0, 0, -10});
    camera.orthographic = true;
    // Half the height that is seen: 48 units on 48 pixels make a unit a pixel.
    camera.orthographicSize = 24;
    camera.depth = depth;
    return camera;
  }

  MeshRenderer& AddQuad(Vector3 place, float size, Color color, const std::string& shader = "Sprite") {
    Object& object = Object::Create("Quad");
    object.SetPosition(place);
    object.SetLocalScale(size);
    MeshRenderer& renderer = object.Add<MeshRenderer>();
    renderer.shape = MeshRenderer::Shape::Quad;
    // Each quad gets a material of its own, so that a test can change one without touching the
    // others.
    renderer.SetSharedMaterial(&Material::Create(shader));
    renderer.color = color;
    return renderer;
  }

  // The pixel at a place of the world, as "FF8000".
  std::string At(int x, int y) {
    Loop().RunFrame();
    return At(TheScreen().TakePicture(), x, y);
  }
  static std::string At(const Image& image, int x, int y) {
    // Rows run from the top while y points up: (0, 0) is column 32 of row 23, and (-32, 23) is the
    // first pixel. So x must be from -32 to 31, and y from -24 to 23.
    const uint8_t* pixel = &image.pixels[size_t{4} * ((23 - y) * image.width + x + 32)];
    char text[8];
    std::snprintf(text, sizeof text, "%02X%02X%02X", pixel[0], pixel[1], pixel[2]);
    return text;
  }

  Camera* camera;
};

}  // namespace Engine
