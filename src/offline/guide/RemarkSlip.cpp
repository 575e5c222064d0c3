#include "offline/guide/RemarkSlip.h"

#include <algorithm>

#include "engine/device/Device.h"
#include "engine/draw/Camera.h"
#include "engine/input/TouchRouter.h"
#include "engine/kit/Label.h"
#include "engine/kit/UIRoot.h"
#include "offline/actors/NpcLand.h"
#include "offline/actors/SActorController.h"
#include "offline/island/SMapManager.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {

void RemarkSlip::Put(Engine::Widget* paper, std::optional<Engine::Vector3> about) {
  constexpr float foot = 0.3f;
  constexpr int32_t button = 100, subject = 10;  // as bad as so many figures
  slip = paper;
  if (!slip) return;
  const Engine::Camera* map = UIUtil::MainCamera();
  const bool wouldCover =
      map && about &&
      map->WorldToScreen(*about).y < foot * static_cast<float>(Engine::TheDevice().screenHeight);
  auto harm = [&](bool above) {
    Put(above);
    return (IsOnButton() ? button : 0) + (wouldCover && !above ? subject : 0) + CountFiguresBelow();
  };
  const int32_t above = harm(true), below = harm(false);
  if (above < below) Put(true);
}

void RemarkSlip::Put(bool above) {
  constexpr int32_t afterButtons = 250, edge = 24, afterBars = 500, below = 252;  // where its figure is free
  isAbove = above;
  slip->bottomAnchor.relative = isAbove ? 1 : 0;
  slip->bottomAnchor.absolute = isAbove ? -below : edge;
  slip->leftAnchor.absolute = isAbove ? afterBars : afterButtons;
  slip->UpdateAnchors();
}

void RemarkSlip::Fit(const Engine::Label& words) {
  constexpr int32_t besideWords = 276, aboveWords = 40, least = 92, between = 820, buttons = 500;
  if (!slip) return;
  const int32_t room = isAbove ? between : static_cast<int32_t>(UIUtil::Root()->Size().x) - buttons;
  const Engine::Vector2Int needed(words.NeededSize(room - besideWords));
  slip->SetSize(needed.x + besideWords, std::max(least, needed.y + aboveWords));
}

int32_t RemarkSlip::CountFiguresBelow() const {
  const Engine::Vector3 belt(0, 0.7f, 0);
  const auto& actors = SMapManager::Instance().actorCtrl;
  if (!actors || !UIUtil::MainCamera()) return 0;
  const Engine::Corners paper = slip->WorldCorners();
  int32_t count = 0;
  for (const auto& [index, land] : actors->AllNpcLand()) {
    const Engine::Object* figure = actors->FindFigureOn(*land);
    if (!figure) continue;
    const Engine::Vector3 place = UIUtil::GetScreenWorldPosition(figure->Position() + belt);
    count += paper[0].x < place.x && place.x < paper[2].x && paper[0].y < place.y && place.y < paper[2].y;
  }
  return count;
}

bool RemarkSlip::IsOnButton() const {
  const Engine::Object* bars = HUDRoot::Get().go;
  if (!slip || !bars) return false;
  const Engine::Corners paper = slip->WorldCorners();
  if (PopupMenuManager::Instance().LiesBelow(paper)) return true;
  return std::ranges::any_of(Engine::TheTouchRouter().Areas(), [&](const Engine::Touchable* area) {
    const auto* button = area->object.Get<Engine::Widget>();
    if (!button || !area->object.IsBelow(bars)) return false;
    const Engine::Corners corners = button->WorldCorners();
    return corners[0].x < paper[2].x && corners[0].y < paper[2].y && paper[0].x < corners[2].x &&
           paper[0].y < corners[2].y;
  });
}

}  // namespace HotFix_Project::VQD
