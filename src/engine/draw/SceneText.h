// Letters that stand in the scene, like any other thing there. Texts of the interface are labels of the kit.
#pragma once

#include "engine/draw/Font.h"
#include "engine/draw/Renderer.h"

namespace Engine {

class SceneText : public Renderer {
 public:
  enum class Align : int32_t { Left, Center, Right };

  std::string text;  // lines end with '\n'
  Color color;
  Ref<Font> font;          // none: the client's own
  int32_t fontSize = 32;   // the pixels of a letter: how finely it is drawn
  float letterHeight = 1;  // in the scene
  bool bold = false;
  Align align = Align::Center;
  Vector2 anchor{0.5f, 0.5f};  // which point of the whole text stands at the object
  float lineSpacing = 1.2f;    // in letter heights

  Vector2 MeasureSize() const;  // in the scene
  Bounds WorldBounds() const override;
  void Draw(std::vector<DrawItem>& items) override;
  void Describe(Fields& fields) override;
  void OnDestroy() override;

 private:
  struct Line {
    std::u32string letters;
    float width = 0;  // in pixels
  };
  std::vector<Line> Lines() const;
  Font& UsedFont() const { return font ? *font : Font::Default(); }
  Font::Style Style() const { return bold ? Font::Style::Bold : Font::Style::Normal; }

  Ref<Mesh> mesh;
};

}  // namespace Engine
