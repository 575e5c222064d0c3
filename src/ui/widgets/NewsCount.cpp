#include "ui/widgets/NewsCount.h"

#include "engine/base/Text.h"
#include "engine/kit/Label.h"

namespace HotFix_Project {

void ShowNews(Engine::Label* count, int32_t news) {
  if (!count) return;
  count->object.Parent()->SetActive(news > 0);
  count->SetText(news > 99 ? "99+" : Engine::ToText(news));
}

}  // namespace HotFix_Project
