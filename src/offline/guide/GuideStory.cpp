#include "offline/guide/GuideStory.h"

#include "Code/Framework/core/UpdateManager.h"
#include "config/OfflineTables.h"
#include "engine/input/Picker.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "offline/guide/ScreenTurns.h"
#include "offline/island/SMapManager.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

struct GuideStoryParts {
  Engine::Ref<Engine::Label> chatLabel, nameLabel;
  Engine::Ref<Engine::Object> nextBtn;  // covers the screen: a tap anywhere goes on
  Engine::Ref<Engine::Object> heroModel, npcModel;
  Engine::Ref<Engine::Object> story, remark;  // one of them shows
  Engine::Ref<Engine::Label> remarkLabel;
};

}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

namespace {

constexpr double momentAfterStory = 0.05;
constexpr double reaction = 0.35;  // a touch that comes sooner was meant for what lay there before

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
    UIPanel::Close();
    StopTelling();
    if (auto over = std::exchange(story, nullptr)) Follow(*over);
  }

 protected:
  void AddEvent() override {
    OnClick(window->nextBtn, &GuideStoryPanel::OnNextClick);
    OnClick(window->remark, &GuideStoryPanel::OnNextClick);
  }
  bool OnBackKey() override {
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
    if (story->isRemark) {
      const bool isCovered = ScreenTurns::IsMapCovered();
      if (window->remark) window->remark->SetActive(!isCovered);  // it is about the map, and waits for it
      if (isCovered) return;
    }
    curTime -= UpdateManager::deltaTime();
    if (curTime > 0) return;
    if (index >= story->story.size()) return Close();
    curTime = static_cast<float>(MetaDemo_Setting::Inst()->dialogInterval);
    Engine::Label* label = story->isRemark ? window->remarkLabel : window->chatLabel;
    if (label) label->SetText(MetaDemo_Key::GetStrByKey(story->story[index]));
    if (story->isRemark) FitSlip();
    index++;
    canSkip = false;
    skipTimer.Cancel();
    skipTimer =
        Engine::CallAfter(this, std::max<double>(MetaDemo_Setting::Inst()->dialogPlayTime, reaction), [this] {
          canSkip = true;
          LetRemarkBeTouched(true);
        });
  }
  void OnNextClick() {
    if (canSkip) curTime = 0;
  }
  // Until then the map below it is.
  void LetRemarkBeTouched(bool isOn) {
    if (auto* area = window->remark ? window->remark->Get<Engine::BoxCollider>() : nullptr)
      area->SetEnabled(isOn);
  }
  // The map below it is fought for.
  void FitSlip() {
    constexpr int32_t margins = 40, least = 92;
    const Engine::Label* label = window->remarkLabel;
    auto* slip = window->remark ? window->remark->Get<Engine::Widget>() : nullptr;
    if (!label || !slip) return;
    slip->SetHeight(std::max(least, static_cast<int32_t>(label->NeededSize(label->Width()).y) + margins));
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
  bool canSkip = false;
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
