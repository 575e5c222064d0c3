/*
 * Turns short requests from the offline game into notices, events and sounds. Texts come from
 * MetaDemo_Key by their key, and panels are opened by dispatched events rather than called
 * directly. The only state kept is which sound of each list was played last.
 */
#include "offline/SCommonUtils.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/log/Debug.h"
#include "config/OfflineTables.h"
#include "engine/base/Global.h"
#include "engine/base/Random.h"
#include "engine/device/Device.h"
#include "engine/scene/Object.h"
#include "offline/save/SGameConfig.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelConst.h"
#include "ui/panel/PanelID.h"

namespace HotFix_Project::VQD {

using Game::Meta::MetaDemo_Key;

namespace {
constinit Engine::Global<std::map<const char* const*, size_t>> lastOf;  // sounds, by their list
}

void SCommonUtils::Refuse(std::string_view textKey, std::initializer_list<Engine::FormatArgument> values) {
  NoticeUtils::ShowErrorNotice(Engine::FormatLeniently(MetaDemo_Key::GetStrByKey(textKey), values));
}

void SCommonUtils::OpenOrCloseMainUI(OpenOrClose operateType) {
  GameFrame::DispatchEvent(ME_OpenCloseUI{.operateType = operateType, .panelId = PanelID::MainUIPanel});
}

void SCommonUtils::Alert(const std::string& msg, const std::string& title, std::function<void()> ok,
                         std::function<void()> cancel) {
  auto data = std::make_shared<AlertPanelOpenData>();
  // An empty title is replaced here, so the panel gets one in either case.
  data->title = title.empty() ? MetaDemo_Key::GetStrByKey("commonTipsTitle001") : title;
  data->content = msg;
  data->okBtn = MetaDemo_Key::GetStrByKey("commonTipsBtn001");
  data->cancelBtn = MetaDemo_Key::GetStrByKey("commonTipsBtn002");
  data->onOk = std::move(ok);
  // The cancel action hangs on the panel's closing; cancelBtn above is only a label.
  data->onClose = std::move(cancel);
  GameFrame::DispatchEvent(ME_AlertPopup{.openData = data});
}

void SCommonUtils::PlaySound(std::string_view name) {
  GameSounds::Play(Engine::Format(SAudioConst::SoundsOggPath, {name}));
}

// Never the same one twice running.
void SCommonUtils::PlayOneOf(std::span<const char* const> names) {
  // The list needs at least one name: with none, this would wrap around and the remainder below
  // would divide by zero.
  const size_t others = names.size() - 1;
  // The key is the list's address, so a list must stay in one place to be remembered. A new one
  // starts at 0.
  size_t& last = (*lastOf)[names.data()];
  // A step of 1 up to others can't lead back to the same name. With three names and last at 1, the
  // draw 0 gives 2 and the draw 1 gives 0. A single name is simply repeated.
  if (others > 0)
    last =
        (last + 1 + static_cast<size_t>(Engine::Chance().Index(static_cast<int32_t>(others)))) % names.size();
  PlaySound(names[last]);
}

std::string SCommonUtils::GetOSVersion() {
  const Engine::Device& device = Engine::TheDevice();
  return device.platform == Engine::Platform::Android ? device.version : "";
}

void DebugUtils::ShowNotice(const std::string& msg) { NoticeUtils::ShowSimpleNotice(msg); }
void DebugUtils::GuideShieldOptLog(const std::string& msg) { Debug::Log("{0}", msg); }

}  // namespace HotFix_Project::VQD
