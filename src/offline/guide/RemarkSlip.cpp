/*
 * Finds the place where a remark hides least by laying the paper in both places, measuring the
 * harm of each and keeping the better. The measuring reads the paper's corners, so its anchors
 * must be up to date each time. Put has to come before Fit, because the width left for the words
 * depends on the place chosen.
 */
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
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/UIFollowTarget.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project::VQD {

// Corner 0 is the lower left and corner 2 the upper right. Edges that merely touch don't overlap.
static bool Overlap(const Engine::Corners& one, const Engine::Corners& other) {
  return one[0].x < other[2].x && one[0].y < other[2].y && other[0].x < one[2].x && other[0].y < one[2].y;
}

void RemarkSlip::Put(Engine::Widget* paper, std::optional<Engine::Vector3> about) {
  constexpr float foot = 0.3f;
  constexpr int32_t button = 100, notice = 50, subject = 10;  // as bad as so many figures
  slip = paper;
  if (!slip) return;
  const Engine::Camera* map = UIUtil::MainCamera();
  // The subject would be hidden if it lies in the lowest 30% of the screen: below 300 on a height
  // of 1000.
  const bool wouldCover =
      map && about &&
      map->WorldToScreen(*about).y < foot * static_cast<float>(Engine::TheDevice().screenHeight);
  auto harm = [&](bool above) {
    Put(above);
    return (IsOnButton() ? button : 0) + (IsUnderNotice() ? notice : 0) +
           (wouldCover && !above ? subject : 0) + CountFiguresBelow();
  };
  // If above touches a notice and hides 3 figures, it costs 53; below, over its subject and 4
  // figures, costs 14 and wins. Below is tried last, so the paper already lies there and also
  // stays there on a tie.
  const int32_t above = harm(true), below = harm(false);
  if (above < below) Put(true);
}

void RemarkSlip::Put(bool above) {
  constexpr int32_t afterButtons = 250, edge = 24, afterBars = 500, below = 252;  // where its figure is free
  isAbove = above;
  slip->bottomAnchor.relative = isAbove ? 1 : 0;
  slip->bottomAnchor.absolute = isAbove ? -below : edge;
  slip->leftAnchor.absolute = isAbove ? afterBars : afterButtons;
  // At once, since the harm is measured from the corners right after this.
  slip->UpdateAnchors();
}

void RemarkSlip::Fit(const Engine::Label& words) {
  constexpr int32_t besideWords = 276, aboveWords = 40, least = 92, between = 820, buttons = 500;
  if (!slip) return;
  const int32_t room = isAbove ? between : static_cast<int32_t>(UIUtil::Root()->Size().x) - buttons;
  // Above, 820 - 276 leaves 544 for the words. If they need 300 by 30, the paper becomes 576 by
  // 92, as 70 would be less than the least height; at 300 by 80 it becomes 576 by 120.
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
    // Brings a point 0.7 above the figure's position into the space of the paper's corners, so the
    // two can be compared.
    const Engine::Vector3 place = UIUtil::GetScreenWorldPosition(figure->Position() + belt);
    count += paper[0].x < place.x && place.x < paper[2].x && paper[0].y < place.y && place.y < paper[2].y;
  }
  return count;
}

// One that comes later finds a place of its own.
bool RemarkSlip::IsUnderNotice() const {
  const BaseUIPanel* notices = PanelManager::Instance().GetShowPanel(PanelID::NoticePanel);
  if (!notices || !notices->IsOpen()) return false;
  const Engine::Corners paper = slip->WorldCorners();
  // Compares with the lines of text, not with the whole panel, which may reach further than its
  // words.
  return std::ranges::any_of(notices->PanelObject()->GetAllBelow<Engine::Label>(),
                             [&](const auto* words) { return Overlap(words->WorldCorners(), paper); });
}

bool RemarkSlip::IsOnButton() const {
  const Engine::Object* bars = HUDRoot::Get().go;
  if (!slip || !bars) return false;
  const Engine::Corners paper = slip->WorldCorners();
  // A card over the map counts like a button, and spares the search through the touch areas.
  if (PopupMenuManager::Instance().LiesBelow(paper)) return true;
  return std::ranges::any_of(Engine::TheTouchRouter().Areas(), [&](const Engine::Touchable* area) {
    const auto* button = area->object.Get<Engine::Widget>();
    // Only areas of the main screen's bars count; one without a widget has no corners to compare
    // and is passed over.
    return button && area->object.IsBelow(bars) && Overlap(button->WorldCorners(), paper);
  });
}

}  // namespace HotFix_Project::VQD
