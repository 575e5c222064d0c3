#include "engine/device/Program.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/Particles.h"
#include "engine/draw/SceneText.h"
#include "engine/scene/Object.h"

using namespace Engine;

namespace {

void ShowStart() {
  Camera& camera = Object::Create("Camera").Add<Camera>();
  camera.object.SetPosition({0, 6, -10});
  camera.object.LookAt({0, 0.5f, 0});
  camera.fieldOfView = 45;
  camera.background = Color::FromBytes(90, 130, 160);
  auto add = [](const char* name, Mesh& mesh, Vector3 place, const char* shader, Color color) -> Object& {
    Object& object = Object::Create(name);
    MeshRenderer& renderer = object.Add<MeshRenderer>();
    renderer.mesh = &mesh;
    Material& material = Material::Create(shader);
    material.queue = 2000;
    material.values.SetColor("color", color);
    renderer.SetSharedMaterial(&material);
    object.SetPosition(place);
    return object;
  };
  add("Ground", Mesh::Plane(), {0, 0, 0}, "Lit", Color::FromBytes(110, 150, 80)).SetLocalScale(12);
  add("Cube", Mesh::Cube(), {-2, 0.7f, 0}, "Lit", Color::FromBytes(200, 140, 90)).SetLocalAngles({0, 30, 0});
  add("Ball", Mesh::Sphere(), {2, 0.5f, 0}, "Lit", Color::FromBytes(120, 150, 220));
  Image image(64, 64);
  for (int y = 0; y < 64; y++)
    for (int x = 0; x < 64; x++)
      image.Set(x, y, {x / 64.f, y / 64.f, 0.5f, (x / 8 + y / 8) % 2 ? 1.f : 0.5f});
  SpriteRenderer& sprite = Object::Create("Sprite").Add<SpriteRenderer>();
  sprite.sprite = &Sprite::Create(Texture::Create("x", image));
  sprite.object.SetPosition({0, 0.6f, -2});
  sprite.object.SetLocalScale(1.5f);
  SceneText& text = Object::Create("Text").Add<SceneText>();
  text.text = "Hello, World!\n你好，世界。";
  text.fontSize = 64;
  text.letterHeight = 0.6f;
  text.object.SetPosition({0, 2.4f, 1});
  text.object.SetRotation(camera.object.Rotation());
  LineRenderer& line = Object::Create("Line").Add<LineRenderer>();
  line.points = {{-4, 0.02f, -2}, {-1, 0.02f, -3}, {3, 0.02f, -2}, {4, 0.02f, 2}};
  line.endColor = {1, 0.2f, 0.1f, 1};
  ParticleSystem& fire = Object::Create("Fire").Add<ParticleSystem>();
  fire.object.SetPosition({3.5f, 0, -1.5f});
  fire.rate = 60;
  fire.lifetime = {0.6f, 1.2f};
  fire.startSize = {0.4f, 0.8f};
  fire.colorOverLife = {{1, 0.9f, 0.5f, 0}, {1, 0.6f, 0.2f, 0.8f}, {0.6f, 0.15f, 0.05f, 0}};
  fire.glows = true;
}

}  // namespace

int main(int count, char** arguments) {
  int exitCode = 0;
  std::optional<ProgramOptions> options = ReadCommandLine(count, arguments, exitCode);
  return options ? RunProgram(*options, ShowStart) : exitCode;
}
