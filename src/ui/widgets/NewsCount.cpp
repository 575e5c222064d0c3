/*
 * Writes the number and shows its badge, the label's parent object, which must exist, while news
 * is above zero. The disc is round up to two characters and 16 wider for each further one: at a
 * height of 30, "125" makes it 46 wide.
 */
#include "ui/widgets/NewsCount.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"

namespace HotFix_Project {

void ShowNews(Engine::Label* count, int32_t news) {
  if (!count) return;
  const std::string number = Engine::ToText(news);
  Engine::Object& badge = *count->object.Parent();
  badge.SetActive(news > 0);
  count->SetText(number);
  constexpr int32_t digit = 16;  // which has no room in a round one
  if (auto* disc = badge.Get<Engine::SpriteWidget>())
    disc->SetWidth(disc->Height() + digit * std::max(static_cast<int32_t>(number.size()) - 2, 0));
}

}  // namespace HotFix_Project
