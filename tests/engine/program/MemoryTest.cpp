/*
 * Draws a picture with one shader after another and gives unused memory back after each, to show
 * that drawing still works when the next shader needs something new.
 */
#include "engine/program/Memory.h"

#include <gtest/gtest.h>

#include "engine/base/Global.h"
#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Material.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Screen.h"
#include "engine/scene/Object.h"

using namespace Engine;

// A driver that draws with the processor compiles each way of drawing when it is first needed.
TEST(Memory, ThatWasGivenBackIsThereAgainWhenSomethingNewIsDrawn) {
  TheDevice().screenWidth = TheDevice().screenHeight = 16;
  Object::Create("Camera").Add<Camera>().object.SetPosition({0, 0, -1});
  MeshRenderer& quad = Object::Create("Quad").Add<MeshRenderer>();
  quad.shape = MeshRenderer::Shape::Quad;
  // So large that the quad covers the middle of the 16 by 16 picture, where pixel (8, 8) must show
  // its red.
  quad.object.SetLocalScale(100);
  quad.color = {1, 0, 0, 1};
  for (const char* shader : {"Sprite", "Solid", "Add", "Cutout"}) {
    quad.SetSharedMaterial(&Material::Create(shader));
    EXPECT_EQ(TheScreen().TakePicture().At(8, 8).r, 1) << shader;
    GiveUnusedMemoryBack();
  }
  ResetGlobals();
}
