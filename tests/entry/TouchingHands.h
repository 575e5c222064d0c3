// The touches of somebody who plays, made on the screen: the map is dragged until what he wants lies free,
// and is touched there. Whatever can't be brought under a finger fails the test.
#pragma once

#include "Code/Framework/scene/CameraUtil.h"
#include "engine/kit/Controls.h"
#include "map/draw/MapResController.h"
#include "map/flow/MapLeader.h"
#include "offline/screens/PanelID.h"
#include "tests/entry/Finger.h"
#include "tests/play/Hands.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/UIObject.h"
#include "ui/popupmenu/PopupMenuManager.h"

namespace HotFix_Project::VQD {

using Engine::Object, Engine::Vector2, Engine::Vector3;

struct TouchingHands : Sight, Finger {
  using Finger::Pass;

  // A screen that covers the map until it is touched, and may come at any moment.
  struct Interruption {
    int32_t panel;
    const char* button;
  };
  static const Interruption* WhatCoversTheMap() {
    static constexpr Interruption screens[] = {{PanelID::GuideStoryPanel, "nextBtn"},
                                               {PanelID::FirstSynthesisPanel, "bgBtn"},
                                               {PanelID::CityHallLevelUpPanel, "bgBtn"}};
    for (const Interruption& screen : screens) {
      const BaseUIPanel* panel = PanelManager::Instance().GetShowPanel(screen.panel);
      if (panel && panel->IsOpen()) return &screen;
    }
    return nullptr;
  }
  static Object* PartOf(int32_t panel, const char* name) {
    const BaseUIPanel* open = PanelManager::Instance().GetShowPanel(panel);
    const Object* window = open ? open->PanelObject() : nullptr;
    Object* part = window ? window->Get<UIObject>()->GetSingleData(name) : nullptr;
    return part && part->IsActiveInScene() ? part : nullptr;
  }
  // True while there is something.
  static bool CloseWhatIsOpen() {
    const Interruption* screen = WhatCoversTheMap();
    if (!screen) return false;
    if (const Object* button = PartOf(screen->panel, screen->button)) Tap(*button);
    return true;
  }

  static bool Train() { return TouchCity(&MapCityBaseInfoWindow::trainingBtn); }
  static bool RaiseCityHall() { return TouchCity(&MapCityBaseInfoWindow::levelUpBtn); }

  static bool SendArmyTo(NpcLand& land) {
    Manager().actorCtrl->CancelPreviewArmyState();
    if (!TouchLand(land)) return false;
    if (!Run([] { return PopupMenuManager::Instance().IsActive(); }, 1)) return false;  // a story comes first
    Wait(0.5);
    AwaitStillMap();
    if (!PopupMenuManager::Instance().IsActive()) return false;  // a land has just become the player's
    if (const Engine::Button* attack = MenuButton()) return Press(attack->object);
    // It has become the player's, or somebody came home before it as the finger came down, and was meant.
    if (land.LandData() ||
        MapUtils::WorldPosToGridPos(MapResController::PopupMenuContainer().Position()) != land.landPos)
      return false;
    ADD_FAILURE() << "The menu of the land " << TextOf(land) << " has no button";
    return false;
  }
  // Who has far to go is put down on the way.
  static bool Drag(const NpcLand& from, const NpcLand& goal) {
    const NpcLand& to = FitsOnScreen(from, goal) ? goal : Halfway(from, goal);
    if (&to == &from) return false;
    Vector2 start(0), end(0);
    auto isFree = [&] { return FindOpenPart(from, start) && FindOpenPart(to, end); };
    if (!Bring((from.Center() + to.Center()) / 2.0f, isFree,
               "The way from " + TextOf(from) + " to " + TextOf(to)))
      return false;
    Slide(start, end);
    return true;
  }
  static bool OpenChest() {
    for (const auto& [key, chest] : Save().chestList)
      if (Object* lid = FindOnMap("DropChest", chest->landIndex)) return TouchOnMap(*lid, "The chest");
    return false;
  }
  static bool Collect() {
    for (Object* bar : HUDRoot::Get().infoContainer->Children()) {
      const Object* gold = bar->FindChild("Place/Button/Gold");
      const bool isPrice = bar->FindChild("Button/Cost");
      if (gold && !isPrice && bar->IsActive())
        return TouchOver(*bar->Get<UIFollowTarget>()->target, *gold->Parent());
    }
    return false;
  }
  static bool Heal() {
    const NpcLand* bed = LandOfWounded();
    return bed && TouchLand(*bed);
  }
  static bool BuyCloud(int32_t id) {
    auto price = []() -> Object* {
      for (Object* child : HUDRoot::Get().infoContainer->Children())
        if (Object* cost = child->FindChild("Button/Cost"); cost && cost->IsActiveInScene())
          return cost->Parent();
      return nullptr;
    };
    // One may still be open, from which a story has called the player away.
    if (Object* open = price()) return Press(*open);
    Object* cloud = FindOnMap("FogBlock", id);
    if (!cloud || !TouchOnMap(*cloud, "The cloud")) return false;
    Wait(0.3);
    AwaitStillMap();
    if (Object* asked = price()) return Press(*asked);
    if (WhatCoversTheMap()) return false;
    ADD_FAILURE() << "The cloud " << id << " shows no price";
    return false;
  }

  static bool TouchLand(const NpcLand& land) {
    Vector2 place(0);
    auto isFree = [&] { return FindOpenPart(land, place); };
    if (!Bring(land.Center(), isFree, "The land " + TextOf(land))) return false;
    Touch({place});
    return true;
  }
  // Where the land is now, which must be under a finger.
  static Vector2 ReachOf(const NpcLand& land) {
    const Vector2 place = PlaceOf(land.Center());
    const Object* above = Engine::PickAt(place).object;
    EXPECT_TRUE(IsOpen(place)) << "The land " << TextOf(land) << Finger::TextOf(place)
                               << " can't be touched: "
                               << (above ? above->Path() + " lies over it" : "it is beside the screen");
    return place;
  }
  static bool Press(const Object& button) { return !WhatCoversTheMap() && Tap(button); }
  static void Slide(Vector2 from, Vector2 to) {
    std::vector<Vector2> way;
    for (int32_t step = 0; step <= 8; step++) way.push_back(glm::mix(from, to, static_cast<float>(step) / 8));
    way.insert(way.end(), 10, to);  // a finger that rests does not flick
    Touch(way);
  }
  // The menu's buttons are named by their numbers.
  static Engine::Button* MenuButton() {
    for (Engine::Button* button : Engine::TheWorld().FindComponents<Engine::Button>())
      if (button->object.Parent() && button->object.Parent()->name == "0") return button;
    return nullptr;
  }

 private:
  static std::string TextOf(const NpcLand& land) {
    return Engine::Format("({0}, {1})", {land.landPos.x, land.landPos.y});
  }
  static bool FitsOnScreen(const NpcLand& one, const NpcLand& other) {
    const Vector2 way = glm::abs(PlaceOf(one.Center()) - PlaceOf(other.Center())) / ScreenSize();
    return way.x < 0.5f && way.y < 0.4f;  // nearer to the eye it is more
  }
  static const NpcLand& Halfway(const NpcLand& from, const NpcLand& goal) {
    const NpcLand* best = &from;
    for (const auto& [index, land] : Manager().actorCtrl->AllNpcLand())
      if (land->LandData() && !land->LandData()->IsCityBase() && !Manager().mapCtrl->IsMapResPoint(index) &&
          FitsOnScreen(from, *land) &&
          glm::distance(land->Center(), goal.Center()) < glm::distance(best->Center(), goal.Center()))
        best = land;
    return *best;
  }
  // Of the map's own things, those that take a touch stand on an object named by a number.
  static Object* FindOnMap(const char* tag, int32_t id) {
    for (const auto* area : Engine::TheWorld().FindComponents<Engine::BoxCollider>())
      if (area->object.tag == tag && area->object.name == Engine::ToText(id)) return &area->object;
    return nullptr;
  }
  static bool TouchOnMap(Object& thing, const std::string& what) {
    const Engine::BoxCollider& area = *thing.Get<Engine::BoxCollider>();
    auto partOf = [&](Vector3 share) {
      return Engine::TransformPoint(thing.ToWorld(), area.center + area.size * share);
    };
    // Beside its middle when the button of its land lies there.
    Vector2 place(0);
    auto isFree = [&] {
      constexpr Vector3 parts[] = {{0, 0, 0},     {0.4f, 0, 0}, {-0.4f, 0, 0}, {0, 0.4f, 0},
                                   {0, -0.4f, 0}, {0, 0, 0.4f}, {0, 0, -0.4f}};
      return std::ranges::any_of(parts, [&](Vector3 share) {
        place = PlaceOf(partOf(share));
        const Engine::Pick pick = Engine::PickAt(place);
        return pick.object == &thing &&
               !TheMapLeader().FindFigure(UIUtil::MainCamera()->ScreenRay(place), pick);
      });
    };
    if (!Bring(partOf(Vector3(0)), isFree, what + " " + thing.name)) return false;
    Touch({place});
    return true;
  }
  static bool TouchCity(Engine::Ref<Object> MapCityBaseInfoWindow::* part) {
    auto* bar = MapCityBaseInfoWindow::selfCityWindow();
    const Object* button = bar ? (bar->*part).Get() : nullptr;
    return button && button->IsActive() && TouchOver(*bar->Anchor(), *button);
  }
  // A button that stays over a thing of the map.
  static bool TouchOver(const Object& thing, const Object& button) {
    // It may give way to another one meanwhile, and is hidden while its thing is off the screen.
    auto isGone = [&] { return IsOnScreen(PlaceOf(thing.Position())) && !button.IsActiveInScene(); };
    auto isFree = [&] {
      return isGone() || (button.IsActiveInScene() && IsOnScreen(PlaceOf(button)) &&
                          Engine::PickAt(PlaceOf(button)).object == &button);
    };
    return Bring(thing.Position(), isFree, button.Path()) && !isGone() && Press(button);
  }

  // Beside its middle when a neighbour's button lies there.
  static bool FindOpenPart(const NpcLand& land, Vector2& place) {
    constexpr Vector3 parts[] = {{0, 0, 0}, {0.6f, 0, 0}, {-0.6f, 0, 0}, {0, 0, 0.6f}, {0, 0, -0.6f}};
    return std::ranges::any_of(parts, [&](Vector3 part) {
      place = PlaceOf(land.Center() + part);
      const auto figure = TheMapLeader().FindFigure(UIUtil::MainCamera()->ScreenRay(place));
      return IsOpen(place) && figure.value_or(land.landPos) == land.landPos;
    });
  }
  // The map itself would get the touch.
  static bool IsOpen(Vector2 place) {
    const Engine::Pick pick = Engine::PickAt(place);
    return IsOnScreen(place) && !pick.isInterface && !(pick.object && pick.object->tag == "FogBlock");
  }
  static bool Bring(Vector3 wanted, const std::function<bool()>& isFree, const std::string& what) {
    constexpr Vector2 goodPlaces[] = {
        {0.5f, 0.5f}, {0.5f, 0.35f}, {0.35f, 0.5f}, {0.65f, 0.5f}, {0.5f, 0.65f}};
    std::string obstacles;
    for (Vector2 share : goodPlaces) {
      const Vector2 good = share * ScreenSize();
      AwaitStillMap();
      CloseWhatWaits();
      if (isFree()) return true;
      for (int32_t drags = 0; drags < 4 && glm::distance(PlaceOf(wanted), good) > 40; drags++)
        if (!DragMap(good - PlaceOf(wanted))) break;
      const Engine::Pick pick = Engine::PickAt(PlaceOf(wanted));
      // Gold that waits over it is fetched first.
      const Object* place = pick.object ? pick.object->Parent() : nullptr;
      const Object* bar = place ? place->Parent() : nullptr;
      const auto* parts = bar ? bar->Get<UIObject>() : nullptr;
      if (parts && parts->GetSingleData("collectBtn") == pick.object) Touch({PlaceOf(wanted)});
      obstacles +=
          "\n " + Finger::TextOf(PlaceOf(wanted)) + ": " + (pick.object ? pick.object->Path() : "nothing");
    }
    if (isFree()) return true;
    if (WhatCoversTheMap()) return false;
    ADD_FAILURE() << what << " can't be touched. Over it lay" << obstacles;
    return false;
  }
  // The next touch would only close it.
  static void CloseWhatWaits() {
    if (Manager().fogBlockCtrl->IsPriceShown()) Touch({ScreenSize() * Vector2(0.5f, 0.97f)});
    if (PopupMenuManager::Instance().IsActive()) DragMap({60, 0});
  }
  static void AwaitStillMap() {
    Vector3 before(0);
    Run([&] { return std::exchange(before, MapManager::Instance().cameraCtrl->GetCameraPos()) == before; },
        3);
  }
  // Not by a soldier, as far as the screen allows.
  static bool DragMap(Vector2 way) {
    way *= std::min(1.0f, ScreenSize().y / 2 / glm::length(way));
    for (float y = 0.2f; y < 0.85f; y += 0.1f) {
      for (float x = 0.1f; x < 0.95f; x += 0.05f) {
        const Vector2 start = Vector2(x, y) * ScreenSize();
        if (!IsOnScreen(start + way) || Engine::PickAt(start).isInterface || IsOnSoldier(start)) continue;
        Slide(start, start + way);
        return true;
      }
    }
    return false;
  }
  static bool IsOnSoldier(Vector2 place) {
    const Vector3 ground = ::Frame::Utils::GameCameraUtils::GetWorldPos(*UIUtil::MainCamera(), place);
    const auto figure = TheMapLeader().FindFigure(UIUtil::MainCamera()->ScreenRay(place));
    const NpcLand* land = Manager().actorCtrl->GetNpcLandByIndex(
        MapUtils::GetIndexFromGrid(figure.value_or(MapUtils::WorldPosToGridPos(ground))));
    return land && land->ownerSoldier;
  }
};

}  // namespace HotFix_Project::VQD
