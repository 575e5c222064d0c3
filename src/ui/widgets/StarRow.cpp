/*
 * Switches the child objects on and picks their sprites by their order. Show(3, 5) over six
 * children gives three shining stars, two empty ones and a hidden one.
 */
#include "ui/widgets/StarRow.h"

#include "engine/kit/SpriteWidget.h"
#include "engine/scene/Fields.h"

namespace HotFix_Project {

void StarRow::Show(int32_t newShining, int32_t newMost) {
  shining = newShining;
  most = newMost;
  int32_t index = 0;
  for (Engine::Object* star : object.Children()) {
    // The larger of the two counts, so that shining stars also show when most is left at 0.
    star->SetActive(index < std::max(shining, most));
    if (auto* picture = star->Get<Engine::SpriteWidget>())
      picture->SetSpriteName(index < shining ? sign : sign + "Empty");
    index++;
  }
}

void StarRow::Describe(Engine::Fields& fields) {
  fields("shining", shining);
  fields("most", most);
  fields("sign", sign);
}

}  // namespace HotFix_Project
