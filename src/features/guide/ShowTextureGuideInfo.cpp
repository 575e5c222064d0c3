/*
 * Runs the picture show on one clock, time, from which Draw works out places, words and fading
 * afresh. StartGuide takes the stage, closes the main panel and shuts off the map; from then on
 * OnFrame moves the clock and draws. Touches and the back key go to ShowNext, which draws nothing
 * itself but sets target, and OnFrame hurries the clock there. The end of the fade and the skip
 * button both lead to EndGuide, which gives the panel and the map back.
 */
#include "features/guide/ShowTextureGuideInfo.h"

#include <cmath>

#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Clock.h"
#include "engine/draw/Texture.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "engine/kit/UIRoot.h"
#include "map/data/MapManager.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/EventListeners.h"

namespace HotFix_Project {

using Engine::Clamp01, Engine::TextureWidget;

namespace {

constexpr const char* stagePath = "Res/Prefabs/Guide/GuideTexure.prefab";
constexpr float darkening = 0.5f, coming = 5, going = 1;  // seconds
constexpr float hurry = 0.4f;                             // in which a touch brings the next picture
constexpr int32_t overlap = 7;                            // else a line of the ground shows between two

// The middle of a part of a picture, as much of it as fills a screen of this shape.
Engine::Rect AreaFor(const Engine::Texture& picture, const Engine::Rect& part, float screenAspect) {
  // Above 1 the picture is wider than the screen and loses its sides, below 1 it loses top and
  // bottom. A whole picture of 2000 by 1000 on a screen of 1.6 has a share of 1.25: 0.8 of its
  // width is used, from 0.1 on.
  const float share = static_cast<float>(picture.width) / static_cast<float>(picture.height) / screenAspect;
  const Engine::Vector2 size(share > 1 ? 1 / share : 1, share > 1 ? 1 : share);
  return {part.x + part.width * (1 - size.x) / 2, part.y + part.height * (1 - size.y) / 2,
          part.width * size.x, part.height * size.y};
}

}  // namespace

void ShowTextureGuideInfo::StartGuide() {
  // An empty list gets no stage, so the guide ends before FadeStart is asked about a last picture.
  if (!_pathsArr.empty()) stage = ResourcesManager::LoadSceneObject(stagePath, true);
  if (!stage) return EndGuide();
  time = target = rest = 0;
  MapManager::Instance().SetIsCanInputInteractive(false, *this);
  PanelUtils::ClosePanel(PanelID::MainUIPanel);
  UIManager::AddGuideChild(*stage, true);
  Engine::TouchEvents::Of(*stage).Click.Add([this](auto&) { ShowNext(); });
  if (Engine::Object* skip = stage->FindChild("Skip"))
    Engine::TouchEvents::Of(*skip).Click.Add([this](auto&) { EndGuide(); });
  InputManager::Instance().AddBackKeyInterceptor(*this);
  UIUpdateEventListener::Get(*stage).updateEvent.Add({this, &ShowTextureGuideInfo::OnFrame});
  Draw();
}

void ShowTextureGuideInfo::EndGuide() {
  // Only a guide that got its stage has closed the panel and shut off the map.
  if (stage) {
    PanelUtils::OpenPanel(PanelID::MainUIPanel);
    MapManager::Instance().SetIsCanInputInteractive(true, *this);
  }
  BaseGuideInfo::EndGuide();
}

void ShowTextureGuideInfo::Reset() {
  if (InputManager::Exists()) InputManager::Instance().RemoveBackKeyInterceptor(*this);
  if (stage) stage->SetActive(false);  // it calls no more: this step may be gone before the frame is over
  Engine::Destroy(stage);
  stage = nullptr;
}

bool ShowTextureGuideInfo::OnExecute() {
  InputManager::Instance().AddBackKeyInterceptor(*this);  // for the next press
  ShowNext();
  return true;
}

void ShowTextureGuideInfo::ShowNext() {
  // Further touches are dropped while the clock still hurries.
  if (time < target) return;
  rest = 0;
  // Picture i is in place at ArrivalOf(i). With a delay of 3, a change of 2 and three pictures
  // that is 3, 5 and 7, and the fade begins at 10. A touch at 1 jumps to 3 and heads for 5; one at
  // 7.5 finds no next picture, jumps to 10 and heads for 11.
  size_t next = 1;
  while (next < _pathsArr.size() && ArrivalOf(next) <= time) next++;
  const bool isLast = next >= _pathsArr.size();
  time = std::max(time, isLast ? FadeStart() : ArrivalOf(next - 1));
  target = isLast ? FadeStart() + going : ArrivalOf(next);
}

void ShowTextureGuideInfo::OnFrame() {
  const float passed = Engine::Time().delta;
  if (time < target) {
    // A whole change takes hurry seconds, whatever _tweenDuration is. The min lands time exactly
    // on target, which the comparison below needs.
    time = std::min(target, time + passed * _tweenDuration / hurry);
    if (time == target) rest = _delay;
  } else if (rest > 0) {
    rest -= passed;
  } else {
    time += passed;
  }
  if (time >= FadeStart() + going) return EndGuide();
  Draw();
}

void ShowTextureGuideInfo::Draw() {
  const auto last = static_cast<float>(_pathsArr.size() - 1);
  // At place 1.25 picture 1 is a quarter of a screen out to the left and picture 2 stands at 0.75;
  // the words change halfway, at 1.5.
  const float place = std::clamp((time - _delay) / _tweenDuration, 0.0f, last);
  const auto left = static_cast<size_t>(place);
  stage->Get<Engine::Widget>()->SetAlpha(std::min(Clamp01(time / darkening),  //
                                                  1 - Clamp01((time - FadeStart()) / going)));
  if (Engine::Label* words = stage->GetBelow<Engine::Label>(true))
    words->SetText(LocalizationManager::GetContent(_pathsArr[std::lround(place)].words));
  DrawPicture(left, static_cast<float>(left) - place);
  DrawPicture(left + 1, static_cast<float>(left + 1) - place);
}

// Two widgets take turns: each shows every other picture.
void ShowTextureGuideInfo::DrawPicture(size_t index, float place) {
  auto* widget = stage->Child(static_cast<int32_t>(index % 2))->Get<TextureWidget>();
  const bool isThere = index < _pathsArr.size() && place < 1;
  widget->object.SetActive(isThere);
  if (!isThere) return;
  const Engine::Vector2 screen = UIManager::GetInst()->uiRoot->Size();
  auto* picture = ResourcesManager::LoadTexture(_pathsArr[index].path);
  if (picture) widget->SetTextureArea(AreaFor(*picture, _pathsArr[index].part, screen.x / screen.y));
  widget->SetTexture(picture);
  widget->SetSize(static_cast<int32_t>(screen.x) + overlap, static_cast<int32_t>(screen.y));
  widget->SetAlpha(index == 0 ? Clamp01(time / coming) : 1);
  widget->object.SetLocalPosition({place * screen.x, 0, 0});
}

}  // namespace HotFix_Project
