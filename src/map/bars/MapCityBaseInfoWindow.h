// Over a city: its name and level. Over the player's own it is also where soldiers are trained and the city
// hall is raised, if the map's leader takes such orders. It takes the city, a MapCityData*; what training and
// raising cost is told by those who do it.
#pragma once

#include <deque>

#include "engine/base/Ref.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Timer.h"
#include "ui/panel/BasePanelFollowWindow.h"
#include "ui/panel/WindowOf.h"

namespace Engine {
class Animation;
}

namespace HotFix_Project {

class MapCityData;

struct MapCityBaseInfoParts {
  Engine::Ref<Engine::Label> name, levelLabel, queueNumLbl, needResCount, traingLevel, levelUpLevel;
  Engine::Ref<Engine::SpriteWidget> bg, kingCrownIcon, soldierHead;
  Engine::Ref<Engine::FillTweener> tweenFill;
  Engine::Ref<Engine::Object> trainingBtn, trainingFinishFx, hpBarRoot, levelUpBtn, guideFinger, trainRoot,
      price;
};

class MapCityBaseInfoWindow : public WindowOf<MapCityBaseInfoParts, BasePanelFollowWindow> {
 public:
  // The one over the player's own city, or none.
  static MapCityBaseInfoWindow* selfCityWindow();

  MapCityBaseInfoWindow() = default;
  ~MapCityBaseInfoWindow() override { MapCityBaseInfoWindow::Dispose(); }
  void InitShow(Engine::Object* object) override;
  void Dispose() override;

  void ShowRelation();             // in the name's tone: whose city it is
  void SetGuideState(bool state);  // the finger that points at the button
  void RefreshNeedResCount(int64_t needResCount);
  void RefreshTrainLevel(int32_t newLevel, const std::string& asset);  // without a sprite the old one stays
  // One of the two buttons is there, and what it costs.
  void RefreshBtnState(bool isLevelUp, int64_t needResCount);

 protected:
  void UpdateShowInfo(const std::any& data) override;

 private:
  void HangPlateOnWall();
  void OnTrainClick(Engine::Object&);
  void OnLevelUpClick(Engine::Object&);
  void OnPriceClick(Engine::Object&);  // of the button that shows
  void OnSecond();
  void TrainOne(float needTime, int32_t soldierQueueCount);
  void OnTrained(int32_t leftCount);

  Engine::Referable life;  // owns the timers
  Engine::Ref<MapCityData> city;
  Engine::Ref<Engine::Animation> trainingBtnAnim;
  Engine::TimerHandle idleTimer, finishTimer;
  std::deque<float> trainingQueue;  // how long each soldier takes
  bool trainingState = false;       // the first of them is shown in training
  bool isClickTrain = false;        // the next second leaves the button alone
};

}  // namespace HotFix_Project
