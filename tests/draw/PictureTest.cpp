/*
 * Renders a small scene and compares single pixels of the picture taken from the screen. The
 * fixture sets the clock, screen and camera, AddQuad places coloured squares, and At turns a pixel
 * into text that is easy to compare. A frame has to run between placing objects and taking the
 * picture.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/base/Clock.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Lighting.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/SceneText.h"
#include "engine/draw/Screen.h"
#include "engine/device/Device.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Object.h"

using namespace Engine;

namespace {

// A picture of 64 by 48 pixels, whose middle is the origin and in which a unit is a pixel.
class Picture : public testing::Test {
 protected:
  Picture() {
    Time().UseManual();
    TheDevice().screenWidth = 64;
    TheDevice().screenHeight = 48;
    camera = &Object::Create("Camera").Add<Camera>();
    camera->object.SetPosition({0, 0, -10});
    camera->orthographic = true;
    // This is half the height of the view: 24 units up and down over 48 pixels make a unit one
    // pixel.
    camera->orthographicSize = 24;
  }
  ~Picture() override { ResetGlobals(); }

  MeshRenderer& AddQuad(Vector3 place, float size, Color color, const char* shader = "Sprite") {
    Object& object = Object::Create("Quad");
    object.SetPosition(place);
    object.SetLocalScale(size);
    MeshRenderer& renderer = object.Add<MeshRenderer>();
    renderer.mesh = &Mesh::Quad();
    renderer.SetSharedMaterial(&Material::Create(shader));
    renderer.SharedMaterial()->values.SetColor("color", color);
    return renderer;
  }

  Camera* camera;
};

// "FF8000", as the pixel is.
std::string At(const Image& image, int x, int y) {
  // Four bytes a pixel, row after row; alpha is left out of the text.
  const uint8_t* pixel = &image.pixels[size_t{4} * (y * image.width + x)];
  char text[8];
  std::snprintf(text, sizeof text, "%02X%02X%02X", pixel[0], pixel[1], pixel[2]);
  return text;
}

}  // namespace

TEST_F(Picture, NothingDrawsUntilItIsAskedFor) {
  AddQuad({0, 0, 0}, 10, {1, 0, 0, 1});
  Loop().RunFrame();
  Image image = TheScreen().TakePicture();
  EXPECT_EQ(At(image, 32, 24), "FF0000");
  // x = 20 lies 12 units left of the middle, beyond the edge of a quad of size 10.
  EXPECT_EQ(At(image, 20, 24), "000000");
}
