// The lists on the gallery page: an army of 100,000, a bag with tabs, heroes to choose from, a talk that goes
// on, and reports and banners that a few items stand in for.
#pragma once

#include "engine/scene/Object.h"
#include "ui/lists/ItemData.h"

namespace Engine {
class Label;
class UIWrapContent;
}  // namespace Engine

namespace HotFix_Project {

class UIChatReuseTableListComponent;
class UIFlexibleWrapContent;
class UIGridListComponent;
class UIReuseGridListComponent;
class UIToggleGroup;

class ListsPage : public Engine::Component {
 public:
  Engine::Ref<UIReuseGridListComponent> army, bag;
  Engine::Ref<UIToggleGroup> bagTabs;
  Engine::Ref<UIGridListComponent> heroes;
  Engine::Ref<UIChatReuseTableListComponent> talk;
  Engine::Ref<UIFlexibleWrapContent> reports;
  Engine::Ref<Engine::UIWrapContent> banners;
  Engine::Ref<Engine::Label> armyTitle, heroTitle;
  Engine::Ref<Engine::Object> armyTop, armyEnd, say;

  void Describe(Engine::Fields& fields) override;
  void OnStart() override;
  void Update() override;

 private:
  void ShowBag(Engine::Object&, int32_t tab, bool isLock);
  void OnSoldierSelected(int32_t, const Datum&, int32_t, const Datum& soldier);
  void OnHeroSelected(int32_t, const Datum&, int32_t, const Datum& hero);
  void FillRoom();
  void Say(bool isMine);
  void FillReports();
  void FillBanners();

  Engine::Vector2 room{0};
  double nextNews = 0;
  size_t said = 0;
};

}  // namespace HotFix_Project
