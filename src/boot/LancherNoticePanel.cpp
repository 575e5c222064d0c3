/*
 * Shows the launcher's announcement window as a network error, a sign of connecting, or a list of
 * news. For news it loads the ids already read, requests the list, and makes a line for each
 * entry. Reading an entry marks it in memory, and OnDestory writes the ids back to the
 * preferences. Closing the news moves the launcher on to the game.
 */
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Parsing.h"
#include "boot/LancherPanels.h"
#include "boot/LancherStates.h"
#include "boot/LancherUtils.h"
#include "boot/LancherWindows.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"

namespace HotFix {

void LancherNoticePanel::ShowType(LancherNoticeShowType type) {
  Show();
  AnnouncementWindowPre* window = Window<AnnouncementWindowPre>();
  if (!window) return Engine::LogWarning("这里不应该为空");
  switch (type) {
    case LancherNoticeShowType::ErrorNet:
      window->Show(window->errorNetWorkObj);
      window->btnExit->onClick.Set(&LancherApplicationUtils::QuitApplication);
      break;
    case LancherNoticeShowType::TryConnectServer:
      window->Show(window->LoadingObj);
      break;
    case LancherNoticeShowType::Notice:
      window->Show(window->AnnouncementObj);
      ShowNotice();
  }
}

void LancherNoticePanel::ShowNotice() {
  Window<AnnouncementWindowPre>()->exit->onClick.Set({this, &LancherNoticePanel::Close});
  // Must be filled before the answer arrives, because ShowList compares each entry with it. If
  // "3_7" is stored and the server lists 7 and 9, only 9 is marked as new.
  passedNotice = Engine::Split(LancherPrefs::GetString(LancherPrefsConst::NoticePrefs), "_", true);
  std::string server = context.serverInfo ? context.serverInfo->loginServerUrl : "";
  LancherLoadUtils::Load(server + "//login-notice/list", 10)
      .Done([this](const LancherLoadData& answer) { ShowList(answer); })
      .Catch([](const std::exception_ptr& error) { std::rethrow_exception(error); });
}

void LancherNoticePanel::ShowList(const LancherLoadData& answer) {
  AnnouncementWindowPre* window = Window<AnnouncementWindowPre>();
  // The answer comes later, and the window may be gone by then.
  if (!window) return;
  Engine::Json list = Engine::Json::Parse(Engine::AsText(answer.bytes));
  for (const Engine::Json& news : list.Items()) {
    Engine::Object& line = Engine::Object::Clone(window->item->object, window->listContaniner);
    line.SetActive(true);
    auto& item = *line.Get<AnnouncementListItem>();
    item.UpdateContent({news["id"].AsText(), news["priority"].AsText(), news["type"].AsText(),
                        news["title"].AsText(), news["content"].AsText()});
    item.UpdateNewState(!std::ranges::count(passedNotice, item.data.id));
    // Here item stands for the component on the cloned line, not for a local copy, so the button
    // can use it after the loop has ended.
    if (auto* button = line.Get<Engine::Button>()) button->onClick.Add([this, &item] { Read(item); });
    itemList.push_back(&item);
  }
  if (itemList.empty()) return;
  // The first entry opens by itself and thereby counts as read, without a click.
  Read(*itemList.front());
  for (const auto& item : itemList) item->ChangePriority();
  if (auto* grid = window->listContaniner->Get<Engine::Grid>()) grid->Reposition();
}

void LancherNoticePanel::Read(AnnouncementListItem& read) {
  Window<AnnouncementWindowPre>()->SetContent(read.data);
  for (const auto& item : itemList) item->HighLight(item == &read);
  // The test keeps an id from being stored twice when an entry is opened again.
  if (!std::ranges::count(passedNotice, read.data.id)) passedNotice.push_back(read.data.id);
  read.UpdateNewState(false);
}

void LancherNoticePanel::Close() {
  context.machine->ChangeState<EnterGameState>();
  Window<AnnouncementWindowPre>()->exit->onClick.Clear();
  Hide();
  // Comes last, when this panel has finished with its window and the context.
  context.callDispose();
}

void LancherNoticePanel::OnDestory() {
  // With nothing read, the stored text stays as it was. After 3, 7 and 9 it becomes "3_7_9", the
  // form that ShowNotice splits.
  if (!passedNotice.empty()) {
    LancherPrefs::SetString(LancherPrefsConst::NoticePrefs, Engine::Join(passedNotice, "_"));
    LancherPrefs::Save();
  }
  LancherBasePanel::OnDestory();
}

}  // namespace HotFix
