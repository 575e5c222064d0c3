// The way back, who is shown, and loading templates.
#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/resources/ResourcesManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/input/Gestures.h"
#include "ui/AudioConst.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelManager.h"
#include "ui/panel/PanelUtils.h"

namespace HotFix_Project {

using Engine::Object, Engine::Ref;

void PanelManager::OpenPanelHistoryHandle(const ME_OpenCloseUI& event) {
  // One that may not open, or has nothing to show, is not on the way.
  if (event.operateType != OpenOrClose::OPEN || !GetShowPanel(event.panelId)) return;
  // Noted before the check of isPushOpenStack, because LeaveHistory must know of panels that
  // aren't on the way back too. Say A is on it and B, opened from A, is not: closing A then leaves
  // A's entry alone, since B is the newest.
  _newestPanel = event.panelId;
  if (!UIPanelData::GetCacheModelData(event.panelId).isPushOpenStack) return;
  if (event.panelId == PanelID::MainUIPanel) _openPanelList.clear();
  // However often its button is tapped, one way back leads from a screen.
  if (NewestInHistory() && NewestInHistory()->panelId == event.panelId) _openPanelList.pop_back();
  // The old entry is replaced and not kept, so the way back leads to the screen with the data of
  // its last opening. Just neighbours are merged: A, B, A stays three entries.
  _openPanelList.push_back(event);
}

// Drops the panel's entry if it was the newest one opened, and makes the entry below it the
// newest. With A and B on the list, closing B makes A the newest, so closing A next takes A off as
// well.
void PanelManager::LeaveHistory(int32_t panelId) {
  if (panelId != _newestPanel || panelId == PanelID::MainUIPanel) return;
  PopOpenPanelHistory(panelId);
  // The one below it may close next, as after a question.
  _newestPanel = _openPanelList.empty() ? PanelID::PanelNone : _openPanelList.back().panelId;
}

void PanelManager::PopOpenPanelHistory(int32_t panelId) {
  auto newest =
      std::ranges::find(_openPanelList.rbegin(), _openPanelList.rend(), panelId, &ME_OpenCloseUI::panelId);
  // The base of a reverse iterator points one behind its element, hence the step. In 5, 7, 5, 9 a
  // call for 5 erases the third entry and leaves 5, 7, 9.
  if (newest != _openPanelList.rend()) _openPanelList.erase(std::next(newest).base());
}

// With A, B, C on the list, level 2 takes off C and then B, returns B and leaves A. Level 0 takes
// nothing.
ME_OpenCloseUI PanelManager::GetTopOpenPanelHistory(int32_t level) {
  ME_OpenCloseUI taken;
  for (; level > 0 && !_openPanelList.empty(); level--) {
    taken = std::move(_openPanelList.back());
    _openPanelList.pop_back();
  }
  return taken;
}

void PanelManager::AddShowPanel(BaseUIPanel& panel) {
  // A panel that is listed already moves to the end, so it is never there twice and AnswerBackKey
  // asks it first.
  RemoveShowPanel(panel);
  _showPanelList.push_back(&panel);
}
void PanelManager::RemoveShowPanel(BaseUIPanel& panel) { std::erase(_showPanelList, Ref(&panel)); }

BaseUIPanel* PanelManager::GetShowPanel(int32_t panelId) const {
  // Ids of zero or less find nothing, whatever is listed.
  if (panelId <= 0) return nullptr;
  for (BaseUIPanel* panel : _showPanelList)
    if (panel && panel->PanelData().panelID == panelId) return panel;
  return nullptr;
}

bool PanelManager::AnswerBackKey() {
  // Walked over a copy, since a panel that answers may close itself or others and so change
  // _showPanelList meanwhile. any_of stops at the first one that answers.
  const std::vector<Engine::Ref<BaseUIPanel>> shown = _showPanelList;
  return std::any_of(shown.rbegin(), shown.rend(),
                     [](BaseUIPanel* panel) { return panel && panel->isVisiable && panel->OnBackKey(); });
}

bool PanelManager::IsUsed(const Object& panelObject) const {
  return std::ranges::any_of(
      _showPanelList, [&](BaseUIPanel* panel) { return panel && panel->PanelObject() == &panelObject; });
}

void PanelManager::LoadTemplateAsync(int32_t panelId, TemplateCallback callback) {
  // Loads are told apart by path and not by id, so two panels that share a template share its load
  // too.
  std::string path = UIPanelData::GetCacheModelData(panelId).AssetPath();
  if (auto loading = _currentLoad.find(path); loading != _currentLoad.end()) {
    loading->second.callBack.push_back(std::move(callback));
    return;
  }
  // A copy that waits in the pool arrives inside this call.
  _currentLoad[path] = {panelId, {std::move(callback)}};
  ResourcesManager::LoadSceneObjectAsync(
      path,
      [path](Object* object) {
        // Taken out of the map before the callbacks run. One that asks for the same template again
        // starts a new load, instead of growing the list that is being walked.
        auto load = Instance()._currentLoad.extract(path);
        if (!load) return;
        int32_t panelId = load.mapped().panelId;
        // The callbacks are run all the same, with a null object, so that those who wait learn
        // that nothing came.
        if (!object)
          Engine::LogError(
              Engine::Format("当前加载的资源不存在 PanelID:{0}  资源路径为 {1}", {panelId, path}));
        Engine::Round round;
        for (const TemplateCallback& callback : load.mapped().callBack)
          round.Call([&] { callback(panelId, object); });
        round.End();
      },
      true);
}

Object* PanelManager::LoadTemplateSync(int32_t panelId) {
  // The flag and the path are the same as in UnLoadTemplate; a copy has to go back under the path
  // it was loaded by.
  return ResourcesManager::LoadSceneObject(UIPanelData::GetCacheModelData(panelId).AssetPath(), true);
}

void PanelManager::UnLoadTemplate(int32_t panelId, Object* object, std::function<void()> action) {
  ResourcesManager::Unload(UIPanelData::GetCacheModelData(panelId).AssetPath(), object, true,
                           std::move(action));
}

void PanelUtils::OpenPanel(int32_t panelId, std::any data) {
  if (panelId == PanelID::PanelNone) return;
  // No event is sent for a panel that doesn't exist. For id 12 the notice is the text under
  // "panelToCome12" if there is one, or else the one under "public078".
  if (!BaseUIProcessor::HasPanel(panelId)) {
    // What it will bring, and where.
    const std::string promise = "panelToCome" + Engine::ToText(panelId);
    GameSounds::Answer(AudioConst::REFUSED);
    return NoticeUtils::Tell(LocalizationManager::HasContent(promise) ? promise : "public078");
  }
  // Nothing is opened here; that is left to those who listen for the event.
  GameFrame::DispatchEvent(ME_OpenCloseUI{{}, OpenOrClose::OPEN, panelId, std::move(data)});
}
void PanelUtils::ClosePanel(int32_t panelId) {
  GameFrame::DispatchEvent(ME_OpenCloseUI{{}, OpenOrClose::CLOSE, panelId, {}});
}

void PanelUtils::RemoveAllPopupPanel(bool resetInput) {
  if (resetInput) Engine::Gestures().Reset();
  PanelManager& manager = PanelManager::Instance();
  // False: the windows are taken down without being disposed. The main screen goes down with them
  // if it is on the stack, which is why it is opened again below.
  manager.RemoveAllPanelPopup(false);
  // By the event, which the bars beside it hear too.
  if (manager.GetShowPanel(PanelID::MainUIPanel)) OpenPanel(PanelID::MainUIPanel);
}

namespace {
// Moves the window's root panel and leaves it active. Without a window or a root panel nothing
// happens.
void MoveTo(BasePanelShowWindow* window, Engine::Vector3 place) {
  if (Engine::DrawPanel* root = window ? window->UIRootPanel() : nullptr)
    root->object.SetLocalPosition(place);
}
}  // namespace

void PanelUtils::PanelPosOutScreen(BasePanelShowWindow* panel) {
  MoveTo(panel, PanelConst::UI_LAYER_UN_ENABLE_POS);
}
void PanelUtils::PanelPosEnterScreen(BasePanelShowWindow* panel) {
  MoveTo(panel, PanelConst::UI_LAYER_ENABLE_POS);
}

}  // namespace HotFix_Project
