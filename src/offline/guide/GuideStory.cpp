#include "offline/guide/GuideStory.h"

#include "Code/Framework/core/UpdateManager.h"
#include "config/OfflineTables.h"
#include "engine/base/Clock.h"
#include "engine/base/Text.h"
#include "engine/draw/Camera.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/input/TouchRouter.h"
#include "engine/kit/Label.h"
#include "engine/kit/Tweener.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "map/data/MapManager.h"
#include "offline/guide/RemarkSlip.h"
#include "offline/guide/ScreenTurns.h"
#include "offline/island/SMapManager.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

struct GuideStoryParts {
  Engine::Ref<Engine::Label> chatLabel, nameLabel;
  Engine::Ref<Engine::Object> nextBtn;  // covers the screen
  Engine::Ref<Engine::Object> heroModel, npcModel, figures;
  Engine::Ref<Engine::Object> story, remark;  // one of them shows
  Engine::Ref<Engine::Object> speech;         // the paper of a story
  Engine::Ref<Engine::Label> remarkLabel;
};

}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

namespace {

constexpr double momentAfterStory = 0.05;
constexpr double reaction = 0.35;  // a touch that comes sooner was meant for what lay there before
constexpr float farewell = 0.8f;   // a touch that comes so late was meant for the paper that has just gone
constexpr float surprise = 1.5f;   // a remark that has just come up was not seen by whoever taps there
constexpr double habit = 4;        // whoever has just tapped her paper away goes on doing so
constexpr float patience = 3;      // for a screen that covers the map; then a remark is over

bool IsSpokenByHero(const GuideStoryData& data) {
  return data.guideModel == 0 ? data.guideType != GuideType::ResPoint : data.guideModel == 1;
}

// Each line stays for its time, or until a tap; the panel goes after the last one.
class GuideStoryPanel : public UIPanel<PanelID::GuideStoryPanel, WindowOf<GuideStoryParts>> {
 public:
  ~GuideStoryPanel() override { StopTelling(); }

  void Tell(const GuideStoryData& data) {
    openData = data;
    Open();
  }

  void Close() override {
    if (!isOpen) return;
    if (isLeaving) KeepMapFromLateTap();
    UIPanel::Close();
    StopTelling();
    if (!IsRemark()) lastPaper = Engine::Time().unscaledNow;
    if (auto over = std::exchange(story, nullptr)) Follow(*over);
  }

 protected:
  void AddEvent() override {
    OnClick(window->nextBtn, &GuideStoryPanel::OnTapBeside);
    OnClick(window->speech, &GuideStoryPanel::OnTapPaper);
    OnClick(window->figures, &GuideStoryPanel::OnTapPaper);
    OnClick(window->remark, &GuideStoryPanel::OnRemarkClick);
  }
  bool OnBackKey() override {
    if (IsRemark() && ScreenTurns::IsPlayerChoosing()) return false;  // it is for what he has opened
    OnNextClick();
    return true;
  }
  PanelShowModes GetPanelPopupShowMode() override {
    return IsRemark() ? PanelShowModes() : UIPanel::GetPanelPopupShowMode();
  }

  void UpdatePanelData() override {
    const auto* data = OpenData<GuideStoryData>();
    if (!data || story) return;
    story = std::make_shared<GuideStoryData>(*data);
    if (window->story) window->story->SetActive(!story->isRemark);
    if (window->remark) window->remark->SetActive(story->isRemark);
    if (story->isRemark)
      slip.Put(window->remark ? window->remark->Get<Engine::Widget>() : nullptr, story->place);
    for (Engine::Object* part : {window->speech.Get(), window->figures.Get()})
      if (part) Engine::AlphaTweener::Begin(*part, 0, 1);
    covered = 0;
    isLeaving = false;
    LetRemarkBeTouched(false);
    const bool isHero = IsSpokenByHero(*story);
    if (window->heroModel) window->heroModel->SetActive(isHero);
    if (window->npcModel) window->npcModel->SetActive(!isHero);
    if (window->nameLabel)
      window->nameLabel->SetText(MetaDemo_Key::GetStrByKey(isHero ? "guideHeroName" : "guideNpcName"));
    index = 0;
    curTime = 0;
    UpdateManager::AddLateUpdate({this, &GuideStoryPanel::OnLateUpdate});
  }

 private:
  bool IsRemark() const {
    const auto* data = OpenData<GuideStoryData>();
    return data && data->isRemark;
  }

  void OnLateUpdate() {
    if (story->holds && !story->holds()) return Close();
    if (story->isRemark) {
      const bool isCovered = ScreenTurns::IsMapCovered();
      if (window->remark) window->remark->SetActive(!isCovered);  // it is about the map, and waits for it
      covered += UpdateManager::deltaTime();
      if (!isCovered) covered = 0;
      if (covered > patience || (ScreenTurns::IsPlayerChoosing() && slip.IsOnButton())) return Close();
      if (isCovered) return;
    } else {
      ShareTouches();
    }
    curTime -= UpdateManager::deltaTime();
    if (curTime > 0) {
      if (curTime < farewell && index >= story->story.size()) Leave();
      return;
    }
    if (index >= story->story.size()) return Close();
    curTime = static_cast<float>(MetaDemo_Setting::Inst()->dialogInterval);
    Engine::Label* label = story->isRemark ? window->remarkLabel : window->chatLabel;
    if (label)
      label->SetText(Engine::FormatLeniently(MetaDemo_Key::GetStrByKey(story->story[index]), {story->value}));
    if (story->isRemark && label) slip.Fit(*label);
    index++;
    canSkip = false;
    skipTimer.Cancel();
    skipTimer =
        Engine::CallAfter(this, std::max<double>(MetaDemo_Setting::Inst()->dialogPlayTime, reaction), [this] {
          canSkip = true;
          LetRemarkBeTouched(true);
        });
  }
  // Whoever goes on by touching the map does so with the last line, too.
  bool IsMapFree() const {
    return story->asks ||
           (index >= story->story.size() && !goesOnBeside && MapManager::Instance().IsCanInputInteractive());
  }
  // What lies beside the paper gets the touches on it while the map is free, and she goes on after each.
  void ShareTouches() {
    const bool isFree = IsMapFree();
    for (auto* area : PanelObject()->GetAllBelow<Engine::BoxCollider>())
      if (!area->object.IsBelow(window->speech) && !area->object.IsBelow(window->figures))
        area->SetEnabled(!isFree);
    for (const Engine::Touch& touch : Engine::Input().Touches()) {
      const Engine::HeldTouch* held = touch.IsOver() ? Engine::FindHeldTouch(touch.finger) : nullptr;
      const Engine::Object* touched = held ? held->pick.object.Get() : nullptr;
      const bool isBeside = held && (touched ? !touched->IsBelow(PanelObject()) : !held->pick.isInterface);
      if (isFree && isBeside) story->asks && !held->isDrag ? OnTapBeside() : OnNextClick();
    }
  }
  // The player may be about to tap the paper away, and mustn't hit what lies there.
  void Leave() {
    constexpr float seconds = 0.3f, unseen = 0.003f;  // with none at all it would take no touch
    if (story->isRemark || std::exchange(isLeaving, true)) return;
    for (Engine::Object* part : {window->speech.Get(), window->figures.Get()})
      if (part) Engine::AlphaTweener::Begin(*part, seconds, unseen);
  }
  // It has gone by itself, and somebody may just reach for it.
  void KeepMapFromLateTap() const {
    const auto* paper = window->speech ? window->speech->Get<Engine::Widget>() : nullptr;
    const Engine::Camera* eye = UIUtil::UICamera();
    if (!paper || !eye) return;
    const Engine::Corners corners = paper->WorldCorners();
    const Engine::Vector2 low(eye->WorldToScreen(corners[0])), high(eye->WorldToScreen(corners[2]));
    Engine::TheTouchRouter().SceneMeansAnew({low.x, low.y, high.x - low.x, high.y - low.y});
  }
  // At first whoever taps there may have meant what lies below, later he means the remark.
  void OnRemarkClick() {
    const float told = static_cast<float>(MetaDemo_Setting::Inst()->dialogInterval) - curTime;
    const bool isMeant = index > 1 || told > surprise;
    OnNextClick();
    LetRemarkBeTouched(false);
    if (isMeant && story->accepted) story->accepted();
    if (isMeant || Engine::Time().unscaledNow - lastPaper < habit) return;
    const Engine::HeldTouch& touch = Engine::CurrentTouch();
    if (glm::distance(touch.start, touch.position) > Engine::DragThreshold()) return;
    Engine::Gesture tap;
    tap.position = tap.startPosition = touch.position;
    tap.pick = Engine::PickAt(touch.position);
    if (!tap.pick.isInterface) Engine::Gestures().SimpleTap(tap);
  }
  void OnNextClick() {
    if (canSkip && !isLeaving) curTime = 0;
  }
  void OnTapPaper() {
    goesOnBeside = false;
    OnNextClick();
  }
  void OnTapBeside() {
    goesOnBeside = true;
    OnNextClick();
  }
  // Until then the map below it is.
  void LetRemarkBeTouched(bool isOn) {
    if (auto* area = window->remark ? window->remark->Get<Engine::BoxCollider>() : nullptr)
      area->SetEnabled(isOn);
  }
  void StopTelling() {
    UpdateManager::RemoveLateUpdate({this, &GuideStoryPanel::OnLateUpdate});
    skipTimer.Cancel();
    canSkip = false;
  }

  void Follow(const GuideStoryData& over) {
    if (over.guideType == GuideType::None || !MapCityBaseInfoWindow::selfCityWindow()) {
      if (over.closeCallBack) Engine::CallAfter(nullptr, momentAfterStory, over.closeCallBack);
      return;
    }
    if (over.guideType == GuideType::ResPoint && over.closeCallBack) over.closeCallBack();
    SMapManager::Instance().TellGuides(&PlayerGuide::OnStoryTold, static_cast<int32_t>(over.guideType));
  }

  std::shared_ptr<GuideStoryData> story;  // that is told; none when it is over
  size_t index = 0;                       // of the next line
  float curTime = 0;                      // seconds left for the present one
  float covered = 0;                      // seconds for which nobody has seen it
  bool canSkip = false;
  bool isLeaving = false;     // nothing of it is seen any more
  bool goesOnBeside = false;  // the player, by touching the map
  double lastPaper = -habit;  // when it went
  RemarkSlip slip;
  Engine::TimerHandle skipTimer;
};

class GuideStoryProcessor : public UIProcessor<GuideStoryPanel> {
 protected:
  void OpenOrClosePanel(BaseUIPanel& panel, const ME_OpenCloseUI& event) override {
    if (event.operateType == OpenOrClose::CLOSE) return panel.Close();
    if (auto* data = std::any_cast<GuideStoryData>(&event.data))
      static_cast<GuideStoryPanel&>(panel).Tell(*data);
  }
};

}  // namespace

void GuideStoryUtils::ShowGuideStory(GuideStoryData data) {
  ScreenTurns::Open(PanelID::GuideStoryPanel, std::move(data));
}

ProcessorList GuideStoryModule::ListProcessors() { return New<GuideStoryProcessor>(); }

}  // namespace HotFix_Project::VQD
