/*
 * Holds what the launcher's states and screens share, and makes and removes the screens. Init must
 * come first: it stores the machine that ResetAll uses and fills the list that Panel searches.
 * Dispose empties that list again, after which Panel finds nothing.
 */
#include "boot/LancherContext.h"

#include "Code/Framework/core/Settings.h"
#include "boot/LancherPanels.h"
#include "boot/LancherStates.h"

namespace HotFix {

HollinSvrInfo::HollinSvrInfo()
    : resServerUrl(TheSettings().resourceServer), resVersion(TheSettings().resourceVersion) {}

void LancherGameData::SetLoadLocalResConfig(std::string_view text) {
  if (text.empty()) return;
  localRes.clear();
  // With "Res/A.png\nRes/B\nRes/C" the set becomes Res/A and Res/B: the ending is cut at the last
  // dot, a path without a dot stays whole, and the rest after the last line feed is dropped.
  for (size_t end; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1)) {
    std::string_view path = text.substr(0, end);
    localRes.emplace(path.substr(0, path.rfind('.')));
  }
}

LancherContext::LancherContext() = default;
LancherContext::~LancherContext() = default;

void LancherContext::Init(LancherMachine& newMachine) {
  machine = &newMachine;
  for (LoadingTaskID task :
       {LoadingTaskID::LoadLocalConfig, LoadingTaskID::LoadServerConfig, LoadingTaskID::LoadResConfig,
        LoadingTaskID::UpdateRes, LoadingTaskID::LoadStaticConfig, LoadingTaskID::PreLoad})
    LancherProgressHandle::Instance().UpdateLoadingTaskProgress(task, 0);
  lancherUIList.push_back(std::make_unique<LancherLogoPanel>(*this));
  lancherUIList.push_back(std::make_unique<LancherLoadingPanel>(*this));
  lancherUIList.push_back(std::make_unique<LancherNoticePanel>(*this));
  lancherUIList.push_back(std::make_unique<LancherPhoneErrorPanel>(*this));
  lancherUIList.push_back(std::make_unique<LancherNetErrorPanel>(*this));
  lancherUIList.push_back(std::make_unique<LancherUpdatePanel>(*this));
}

void LancherContext::ResetAll() { machine->ChangeState<ShowLogoState>(); }

void LancherContext::Dispose() {
  // Each panel needs this call before it is deleted, as it removes its window and, for notices,
  // stores which were read.
  for (const auto& panel : lancherUIList) panel->OnDestory();
  lancherUIList.clear();
  gameData = nullptr;
}

}  // namespace HotFix
