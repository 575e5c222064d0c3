/*
 * Tells a story line by line in a panel, then starts what follows it. ShowGuideStory hands the
 * data to ScreenTurns; once open, the panel copies it and a late update counts down the time of
 * each line. Close stops that update and passes the finished story to Follow, which runs the
 * callback or tells the guides.
 */
#include "offline/guide/GuideStory.h"

#include "Code/Framework/core/UpdateManager.h"
#include "config/OfflineTables.h"
#include "engine/kit/Label.h"
#include "engine/scene/Timer.h"
#include "map/bars/MapCityBaseInfoWindow.h"
#include "offline/guide/ScreenTurns.h"
#include "offline/island/SMapManager.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

struct GuideStoryParts {
  Engine::Ref<Engine::Label> chatLabel, nameLabel;
  Engine::Ref<Engine::Object> nextBtn;  // covers the screen
  Engine::Ref<Engine::Object> heroModel, npcModel;
};

}  // namespace HotFix_Project

namespace HotFix_Project::VQD {

namespace {

constexpr double momentAfterStory = 0.05;

// Model 0 leaves it to the type: the hero speaks for all but ResPoint. Model 1 is the hero
// whatever the type, and other values are the other figure.
bool IsSpokenByHero(const GuideStoryData& data) {
  return data.guideModel == 0 ? data.guideType != GuideType::ResPoint : data.guideModel == 1;
}

// Each line stays for its time, or until a tap; the panel goes after the last one.
class GuideStoryPanel : public UIPanel<PanelID::GuideStoryPanel, WindowOf<GuideStoryParts>> {
 public:
  ~GuideStoryPanel() override { StopTelling(); }

  void Close() override {
    if (!isOpen) return;
    UIPanel::Close();
    StopTelling();
    // The story is taken out before Follow runs, so that a callback which brings a new one does
    // not find the old one still being told.
    if (auto over = std::exchange(story, nullptr)) Follow(*over);
  }

 protected:
  void AddEvent() override { OnClick(window->nextBtn, &GuideStoryPanel::OnNextClick); }
  bool OnBackKey() override {
    OnNextClick();
    return true;
  }

  void UpdatePanelData() override {
    const auto* data = OpenData<GuideStoryData>();
    // New data is ignored while a story is being told.
    if (!data || story) return;
    story = std::make_shared<GuideStoryData>(*data);
    const bool isHero = IsSpokenByHero(*story);
    if (window->heroModel) window->heroModel->SetActive(isHero);
    if (window->npcModel) window->npcModel->SetActive(!isHero);
    if (window->nameLabel)
      window->nameLabel->SetText(MetaDemo_Key::GetStrByKey(isHero ? "guideHeroName" : "guideNpcName"));
    index = 0;
    // With no time left, the first late update shows the first line at once.
    curTime = 0;
    UpdateManager::AddLateUpdate({this, &GuideStoryPanel::OnLateUpdate});
  }

 private:
  // With two lines and an interval of 3 seconds, the second line comes after 3 seconds and the
  // panel closes after about 6. An empty story closes at the first update.
  void OnLateUpdate() {
    curTime -= UpdateManager::deltaTime();
    if (curTime > 0) return;
    if (index >= story->story.size()) return Close();
    curTime = static_cast<float>(MetaDemo_Setting::Inst()->dialogInterval);
    if (window->chatLabel) window->chatLabel->SetText(MetaDemo_Key::GetStrByKey(story->story[index]));
    index++;
    canSkip = false;
    // The timer of the line before could otherwise allow a skip too early in this one.
    skipTimer.Cancel();
    skipTimer = Engine::CallAfter(this, MetaDemo_Setting::Inst()->dialogPlayTime, [this] { canSkip = true; });
  }
  // A tap only uses up the time that is left; the next late update goes on. Before dialogPlayTime
  // has passed it does nothing.
  void OnNextClick() {
    if (canSkip) curTime = 0;
  }
  void StopTelling() {
    UpdateManager::RemoveLateUpdate({this, &GuideStoryPanel::OnLateUpdate});
    skipTimer.Cancel();
  }

  // Without a guide type or a city window only the callback runs, a moment later and with no
  // owner, so it is not bound to the panel. Otherwise the guides are told, and for ResPoint the
  // callback runs before them.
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

}  // namespace

void GuideStoryUtils::ShowGuideStory(GuideStoryData data) {
  if (!data.closeCallBack && ScreenTurns::IsOpenOrWaits(PanelID::GuideStoryPanel)) return;
  ScreenTurns::Open(PanelID::GuideStoryPanel, std::move(data));
}

ProcessorList GuideStoryModule::ListProcessors() { return New<UIProcessor<GuideStoryPanel>>(); }

}  // namespace HotFix_Project::VQD
