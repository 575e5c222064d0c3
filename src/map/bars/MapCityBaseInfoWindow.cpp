#include "map/bars/MapCityBaseInfoWindow.h"

#include "Code/Framework/log/Debug.h"
#include "config/ResourceUtils.h"
#include "engine/animation/Animator.h"
#include "engine/input/Picker.h"
#include "map/bars/MapBars.h"
#include "map/data/MapCityData.h"
#include "map/flow/MapLeader.h"
#include "services/sdk/SDK.h"
#include "ui/widgets/UIFollowTarget.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

constexpr double finishEffectTime = 0.7;
constexpr const char *standbyClip = "Standby_Button", *clickClip = "zhengbing_button";

constinit MapCityBaseInfoWindow* selfWindow = nullptr;

void Show(Object* object, bool isShown) {
  if (object && object->IsActive() != isShown) object->SetActive(isShown);
}

}  // namespace

MapCityBaseInfoWindow* MapCityBaseInfoWindow::selfCityWindow() { return selfWindow; }

void MapCityBaseInfoWindow::InitShow(Object* object) {
  WindowOf::InitShow(object);
  if (trainingBtn) {
    trainingBtnAnim = trainingBtn->Get<Animation>();
    TouchEvents::Of(*trainingBtn).Click.Set({this, &MapCityBaseInfoWindow::OnTrainClick});
  }
  if (levelUpBtn) TouchEvents::Of(*levelUpBtn).Click.Set({this, &MapCityBaseInfoWindow::OnLevelUpClick});
  if (price) TouchEvents::Of(*price).Click.Set({this, &MapCityBaseInfoWindow::OnPriceClick});
  Show(hpBarRoot, false);
  idleTimer.Cancel();
  idleTimer = CallEvery(&life, 1, 1, forever, {this, &MapCityBaseInfoWindow::OnSecond});
}

void MapCityBaseInfoWindow::Dispose() {
  if (selfWindow == this) selfWindow = nullptr;
  idleTimer.Cancel();
  finishTimer.Cancel();
  WindowOf::Dispose();
}

// The city

void MapCityBaseInfoWindow::UpdateShowInfo(const std::any& data) {
  auto shown = std::any_cast<MapCityData*>(&data);
  city = shown ? *shown : nullptr;
  Show(go, city != nullptr);
  if (!city) return Debug::LogError("mapCityData is null!");
  bool isSelf = city->IsSelf();
  MapCityOrders* orders = isSelf ? TheMapLeader().CityOrders() : nullptr;
  if (isSelf && !selfWindow) {
    selfWindow = this;
    if (orders) RefreshNeedResCount(orders->TrainingPrice());
  }
  Show(trainRoot, orders != nullptr);
  if (orders) HangPlateOnWall();
  if (!trainingState) SetText(queueNumLbl, "");
  if (name) name->SetText(city->Title());
  ShowRelation();
  SetText(levelLabel, ToText(city->Level()));
  if (bg) bg->UpdateAnchors();
}

void MapCityBaseInfoWindow::ShowRelation() {
  if (name && city) name->SetTone(city->IsSelf() ? Tone::Own : city->IsFriend() ? Tone::Friend : Tone::Text);
}

// Left of the gate, with the recruit in it. Above the castle it would hide the foes behind it, who may have to be touched.
void MapCityBaseInfoWindow::HangPlateOnWall() {
  auto* place = bg ? bg->object.Get<FollowHeight>() : nullptr;
  if (!place || !trainRoot) return;
  bg->object.SetParent(trainRoot, false);
  place->offset = Vector2(-148, -34);
  place->height = place->shrinking = 0;
  place->size = place->smallest = 0.75f;
}

// The buttons of the own one

void MapCityBaseInfoWindow::SetGuideState(bool state) { Show(guideFinger, state); }

void MapCityBaseInfoWindow::RefreshNeedResCount(int64_t count) {
  SetText(needResCount, ResourceUtils::GetResourceShowStr(count));
  const MapCityOrders* orders = TheMapLeader().CityOrders();
  if (needResCount && orders) needResCount->SetTone(orders->CanPay(count) ? Tone::Usual : Tone::Bad);
}

void MapCityBaseInfoWindow::RefreshTrainLevel(int32_t newLevel, const std::string& asset) {
  SetText(traingLevel, Format("Lv.{0}", {newLevel}));
  if (soldierHead && !asset.empty()) soldierHead->SetSpriteName(asset);
}

void MapCityBaseInfoWindow::RefreshBtnState(bool isLevelUp, int64_t count) {
  Show(trainingBtn, !isLevelUp);
  Show(levelUpBtn, isLevelUp);
  RefreshNeedResCount(count);
}

// It beckons while there is something to train.
void MapCityBaseInfoWindow::OnSecond() {
  if (std::exchange(isClickTrain, false) || !trainingBtnAnim || !city || !city->IsSelf()) return;
  const MapCityOrders* orders = TheMapLeader().CityOrders();
  if (orders && orders->CheckCanTrain()) {
    trainingBtnAnim->Play(standbyClip);
  } else {
    trainingBtnAnim->Stop();
    trainingBtn->SetLocalRotation(Quaternion(1, 0, 0, 0));
  }
}

void MapCityBaseInfoWindow::OnTrainClick(Object&) {
  BILog::UserClick("MapCityBaseInfoWindow.TrainBtn", "MapCityBaseInfoWindow", "",
                   {Format("trainingQueue={0}", {trainingQueue.size()})});
  MapCityOrders* orders = TheMapLeader().CityOrders();
  if (!orders || !orders->IsTapAllowed(!guideFinger || guideFinger->IsActive())) return;
  SetGuideState(false);
  if (trainingBtnAnim) {
    trainingBtnAnim->Stop();
    trainingBtnAnim->Play(clickClip);
  }
  isClickTrain = true;
  float needTime = 0;
  int32_t soldierQueueCount = 0;
  if (!orders->TrainOneSoldier(needTime, soldierQueueCount,
                               [this, alive = Ref<Referable>(&life)](int32_t left) {
                                 if (alive) OnTrained(left);
                               }))
    return;
  Show(hpBarRoot, true);
  trainingQueue.push_back(needTime);
  SetText(queueNumLbl, ToText(soldierQueueCount + 1));
  if (!trainingState) TrainOne(needTime, soldierQueueCount);
}

void MapCityBaseInfoWindow::OnPriceClick(Object& object) {
  if (levelUpBtn && levelUpBtn->IsActive()) return OnLevelUpClick(object);
  OnTrainClick(object);
}

void MapCityBaseInfoWindow::OnLevelUpClick(Object&) {
  SetGuideState(false);
  if (MapCityOrders* orders = TheMapLeader().CityOrders()) orders->TryLevelUp();
}

// Training: a bar fills while a soldier is at it

void MapCityBaseInfoWindow::TrainOne(float needTime, int32_t soldierQueueCount) {
  trainingState = true;
  if (tweenFill) {
    tweenFill->duration = needTime;
    tweenFill->PlayForward();
    tweenFill->ResetToBeginning();
  }
  SetText(queueNumLbl, ToText(soldierQueueCount));
}

void MapCityBaseInfoWindow::OnTrained(int32_t leftCount) {
  trainingState = false;
  if (tweenFill) {
    tweenFill->ResetToBeginning();
    tweenFill->SetEnabled(false);
  }
  if (kingCrownIcon) kingCrownIcon->SetFillAmount(1);
  Show(trainingFinishFx, true);
  finishTimer.Cancel();
  finishTimer = CallAfter(&life, finishEffectTime, [this] { Show(trainingFinishFx, false); });
  if (!trainingQueue.empty()) trainingQueue.pop_front();
  if (!trainingQueue.empty()) TrainOne(trainingQueue.front(), static_cast<int32_t>(trainingQueue.size()));
  if (leftCount > 0) return SetText(queueNumLbl, ToText(leftCount));
  Show(hpBarRoot, false);
  SetText(queueNumLbl, "");
}

}  // namespace HotFix_Project
