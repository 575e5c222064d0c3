#include "engine/base/Text.h"
#include "engine/device/Program.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Font.h"
#include "engine/draw/Renderer.h"
#include "engine/scene/Object.h"

using namespace Engine;

namespace {

void AddText(std::string_view text, Vector3 position, int32_t size) {
  Object& object = Object::Create("Text");
  object.SetPosition(position);
  MeshRenderer& renderer = object.Add<MeshRenderer>();
  Mesh& mesh = Mesh::Create("Text");
  float pen = 0;
  for (char32_t letter : ToCodePoints(text)) {
    const Glyph& glyph = Font::Default().GlyphOf(letter, size);
    Vector2 low(pen + glyph.offset.x, glyph.offset.y - glyph.size.y), high = low + glyph.size;
    Vector4 on = glyph.texture;
    mesh.AddQuad({{low, 0}, {on.x, on.y}}, {{low.x, high.y, 0}, {on.x, on.w}}, {{high, 0}, {on.z, on.w}},
                 {{high.x, low.y, 0}, {on.z, on.y}});
    pen += glyph.advance;
  }
  renderer.mesh = &mesh;
  renderer.OwnMaterial().values.textures.Set("mainTexture", &Font::Default().GlyphTexture());
}

void ShowStart() {
  Camera& camera = Object::Create("Camera").Add<Camera>();
  camera.object.SetPosition({0, 0, -10});
  camera.orthographic = true;
  camera.orthographicSize = 540;
  camera.background = Color::FromBytes(40, 60, 80);
  Image image(64, 64);
  for (int y = 0; y < 64; y++)
    for (int x = 0; x < 64; x++)
      image.Set(x, y, {x / 64.f, y / 64.f, 0.5f, (x / 8 + y / 8) % 2 ? 1.f : 0.5f});
  SpriteRenderer& sprite = Object::Create("Sprite").Add<SpriteRenderer>();
  sprite.sprite = &Sprite::Create(Texture::Create("x", image));
  sprite.object.SetLocalScale(300);
  AddText("Hello, World! 你好，世界。 The quick brown fox", {-500, 200, 0}, 40);
  AddText("Hello, World! 你好，世界。 The quick brown fox 0123456789", {-500, -200, 0}, 20);
}

}  // namespace

int main(int count, char** arguments) {
  int exitCode = 0;
  std::optional<ProgramOptions> options = ReadCommandLine(count, arguments, exitCode);
  return options ? RunProgram(*options, ShowStart) : exitCode;
}
