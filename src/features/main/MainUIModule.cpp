/*
 * Runs the main screen: its menu buttons, the counts of new letters and chat lines, the video
 * offer and the flight of gained items into the bag. AddEvent ties buttons and messages to
 * methods, and UpdatePanelData fills the whole screen. The methods for mail, chat and video serve
 * both ways, so the screen is complete before the first message comes and follows each later one.
 * Several taps go to TheMapLeader first, which may take them for itself. ListProcessors hands out
 * this screen's processor together with those of the parts that stand in other files.
 */
#include "features/main/MainUIModule.h"

#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/texts/Localization.h"
#include "config/OfflineTables.h"
#include "features/alliance/AllianceGameData.h"
#include "features/chat/ChatGameData.h"
#include "features/guide/GuideGameData.h"
#include "features/mail/MailGameData.h"
#include "features/main/MainScreens.h"
#include "features/main/PanelID.h"
#include "features/rewards/RewardInfo.h"
#include "map/flow/MapLeader.h"
#include "map/flow/MapMusic.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "schema/records.h"
#include "services/sdk/SDK.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/effects/AnimEffectManager.h"
#include "ui/effects/RewardAnimEvents.h"
#include "ui/effects/UITargetPosMonitor.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/popupmenu/PopupMenuManager.h"
#include "ui/widgets/EventListeners.h"
#include "ui/widgets/NewsCount.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

struct MainUIMenuButtonParts {
  Ref<Label> bottomCenterLabel, topRightLabel;  // its name, and how much is new
};
// Made over a button for a moment, to set its caption or count, and then dropped; the texts stay,
// since they belong to the button's labels.
class MainUIMenuButtonWindow : public WindowOf<MainUIMenuButtonParts, BasePanelWindow> {
 public:
  explicit MainUIMenuButtonWindow(Object* button) { InitShow(button); }
  void ShowCount(int32_t count) const { ShowNews(topRightLabel, count); }
};

struct MainUIParts {
  Ref<Object> allianceBtnObj, heroBtnObj, bagBtnObj, officialBtnObj, bagScaleContainer, toggleViewModeBtn,
      adBtn, headBtn, nameBtn, landBtn, energyBtn, soldierBtn, mailBtnObj, chatBtnObj;
  Ref<Label> adPlayCount, chatLabel;  // what was said last
  Ref<UIButtonAnimationComponent> ViewModelAnim;
};

class MainUIPanel : public UIPanel<PanelID::MainUIPanel, WindowOf<MainUIParts>> {
  void InitLanguage() override;
  void AddEvent() override;
  void UpdatePanelData() override;
  // The arrow back to the city is not opened here, because its own processor listens for the
  // opening and closing of MainUIPanel.
  void InitSubPanel() override {
    PanelUtils::OpenPanel(PanelID::MainUI_PlayerInfoPanel);
    PanelUtils::OpenPanel(PanelID::MainUI_QueuePanel);
  }

  void OnClickBagBtn() { OpenOtherPanel(PanelID::BagPanel); }
  void OnClickHeroBtn() { OpenOtherPanel(PanelID::HeroListPanel); }
  void HideButtonsWithoutScreens();
  void OnClickWorldMapBtn();
  void OnClickHeadBtn();
  void OnClickLandBtn();
  static void OnClickEnergy();

  void ShowMailCount();
  void SetChatLabel();

  void ShowVideo(int64_t energy, int32_t most);
  void OnClickAdBtn();
  void OnPhysicalStrength(const ME_RefreshPhysicalStrength& energy) {
    ShowVideo(energy.curPhysicalStrength, energy.maxPhysicalStrength);
  }

  void PlayItemFlyToBagAnimEffect(const ME_ItemFlyToBagAnimEffect& gain);
  // Of the latest flight, kept so that the next one can stop it.
  std::shared_ptr<UITargetPosMonitor> _flyToBagMonitor;
};

// As much of it as the main screen has room for. A wide character takes more, and counts for less.
std::string GetNewChatText(const std::string& words) {
  constexpr size_t room = 23, wide = 3;  // bytes
  auto sizeOf = [](char32_t character) {
    std::string text;
    AppendCodePoint(text, character);
    return text.size();
  };
  // Counted by whole characters, so that a cut never splits one. Each character of three bytes or
  // more adds one to the budget. Twelve Chinese characters have 23 + 12 = 35 bytes to stay under:
  // eleven take 33 and are shown, the twelfth would make 36 and is replaced by the dots.
  const std::u32string characters = ToCodePoints(words);
  const auto budget = room + static_cast<size_t>(std::ranges::count_if(
                                 characters, [&](char32_t one) { return sizeOf(one) >= wide; }));
  std::string shown;
  for (const char32_t character : characters) {
    // Reaching the budget is already too much: 22 plain letters are shown whole, while of 23 the
    // last gives way to the dots. The dots themselves are not counted.
    if (shown.size() + sizeOf(character) >= budget) return shown + ".....";
    AppendCodePoint(shown, character);
  }
  return shown;
}

void MainUIPanel::InitLanguage() {
  // Pointers to members, as the table is constant while the window exists only at run time. A new
  // menu button needs a line here to get its caption.
  constexpr std::pair<Ref<Object> MainUIParts::*, const char*> captions[] = {
      {&MainUIParts::allianceBtnObj, "public319"},  {&MainUIParts::bagBtnObj, "public701"},
      {&MainUIParts::heroBtnObj, "英雄"},           {&MainUIParts::officialBtnObj, "officialHall"},
      {&MainUIParts::mailBtnObj, "mailBoxes"},      {&MainUIParts::chatBtnObj, "chatRooms"},
      {&MainUIParts::toggleViewModeBtn, "worldMap"}};
  for (const auto& [button, key] : captions) {
    MainUIMenuButtonWindow face((*window).*button);
    // A button whose template has no such label is passed over.
    if (face.bottomCenterLabel) face.bottomCenterLabel->SetText(LocalizationManager::GetContent(key));
  }
}

void MainUIPanel::AddEvent() {
  // MainScreen is asked at each tap and not once when the button is tied, so the answer fits the
  // player's alliance at that time.
  OnClick(window->allianceBtnObj, [this] { OpenOtherPanel(TheAllianceData().MainScreen()); });
  OnClick(window->bagBtnObj, &MainUIPanel::OnClickBagBtn);
  OnClick(window->heroBtnObj, &MainUIPanel::OnClickHeroBtn);
  OnClick(window->officialBtnObj, [this] {
    GuideUtils::HideGuidePointer();
    OpenOtherPanel(PanelID::OfficialListPanel);
  });
  OnClick(window->mailBtnObj, [this] { OpenOtherPanel(PanelID::MailPanel); });
  OnClick(window->chatBtnObj, [this] { OpenOtherPanel(PanelID::Chat); });
  // Methods without a parameter need the event's type named here; for those that take the event,
  // as further below, it follows from the parameter.
  OnMessage<ME_MainUI_UpdateCount>(&MainUIPanel::ShowMailCount);
  OnMessage<ME_ChatNotify>(&MainUIPanel::SetChatLabel);
  OnClick(window->toggleViewModeBtn, &MainUIPanel::OnClickWorldMapBtn);
  OnClick(window->adBtn, &MainUIPanel::OnClickAdBtn);
  OnClick(window->headBtn, &MainUIPanel::OnClickHeadBtn);
  OnClick(window->nameBtn, &MainUIPanel::OnClickHeadBtn);
  OnClick(window->landBtn, &MainUIPanel::OnClickLandBtn);
  OnClick(window->energyBtn, &MainUIPanel::OnClickEnergy);
  OnClick(window->soldierBtn, [this] {
    // When the leader takes the touch, the tap is used up and no screen opens.
    if (!TheMapLeader().TakesTouch(MainButton::Power)) OpenOtherPanel(PanelID::SoldierManage);
  });
  OnMessage(&MainUIPanel::OnPhysicalStrength);
  OnMessage(&MainUIPanel::PlayItemFlyToBagAnimEffect);
}

void MainUIPanel::UpdatePanelData() {
  // Where there is more to read of the player, a touch on his lands is one on him.
  if (auto* area = window->landBtn ? window->landBtn->Get<Touchable>() : nullptr)
    area->SetEnabled(!BaseUIProcessor::HasPanel(PanelID::PlayerDetail));
  // The game on the device has no officials.
  window->officialBtnObj->SetActive(BaseUIProcessor::HasPanel(PanelID::OfficialListPanel));
  HideButtonsWithoutScreens();
  PopupMenuManager::Instance().words = window->chatLabel->object.Parent()->Get<UIRect>();
  ShowMailCount();
  SetChatLabel();
  if (window->ViewModelAnim) window->ViewModelAnim->Play();
  MapMusic::Begin();
  // The same two figures that ME_RefreshPhysicalStrength brings, read here from the leader and the
  // settings so that the button is set before such a message comes.
  ShowVideo(TheMapLeader().TellPlayer().energy, MetaDemo_Setting::Inst()->initialEnergy);
}

// They would only lie over the map.
void MainUIPanel::HideButtonsWithoutScreens() {
  // This only hides and never shows a button again, unlike the lines for officials, mail and chat,
  // which set theirs both ways.
  for (const auto& [button, screen] : {std::pair(window->heroBtnObj, PanelID::HeroListPanel),
                                       std::pair(window->bagBtnObj, PanelID::BagPanel),
                                       std::pair(window->allianceBtnObj, PanelID::AddAlliancePanel)}) {
    if (button && !BaseUIProcessor::HasPanel(screen)) button->SetActive(false);
  }
}

// The event carries no number: the count is taken from the store each time, so a call too many
// does no harm.
void MainUIPanel::ShowMailCount() {
  window->mailBtnObj->SetActive(BaseUIProcessor::HasPanel(PanelID::MailPanel));
  MainUIMenuButtonWindow(window->mailBtnObj)
      .ShowCount(GameData::Instance().MailData->GetAllUnReadMailsCount());
}

void MainUIPanel::SetChatLabel() {
  window->chatBtnObj->SetActive(BaseUIProcessor::HasPanel(PanelID::Chat));
  ChatGameData& chat = *GameData::Instance().ChatData;
  MainUIMenuButtonWindow(window->chatBtnObj).ShowCount(chat.unheard);
  // Stays empty if nothing was said in either room; then the box around the label is hidden and
  // its text left alone.
  ChatLine last;  // in any room
  // Compares only the last line of each room, so it relies on the newest standing at the back.
  // With 100 in WORLD and 120 in ALLIANCE the alliance's line wins; at equal times WORLD keeps its
  // place, as it comes first and the test is strict.
  for (ChatRoomType room : {ChatRoomType::WORLD, ChatRoomType::ALLIANCE})
    if (const auto& said = chat.GetChatInfo(room);
        !said.empty() && (!last || said.back()->timeStamp > last->timeStamp))
      last = said.back();
  window->chatLabel->object.Parent()->SetActive(last != nullptr);
  if (last)
    window->chatLabel->SetText(
        LocalizationManager::GetContent("{0}:{1}", last->name, GetNewChatText(last->content)));
}

void MainUIPanel::OnClickWorldMapBtn() {
  BILog::UserClick("MainUIPanel.WorldMapBtn", "MainUIPanel", "WorldMapUI");
  // The leader is told of the touch, but his answer is not heeded: the map opens either way.
  TheMapLeader().TakesTouch(MainButton::WorldMap);
  OpenOtherPanel(PanelID::WorldMapUIPanel);
}
void MainUIPanel::OnClickHeadBtn() {
  // Logged before the leader is asked, so that taps which he takes are counted as well.
  BILog::UserClick("MainUIPanel.HeadBtn", "MainUIPanel", "");
  if (TheMapLeader().TakesTouch(MainButton::Portrait)) return;
  bool hasCard = BaseUIProcessor::HasPanel(PanelID::PlayerDetail);
  // Without a screen for the player's details the tap leads to the settings instead.
  OpenOtherPanel(hasCard ? PanelID::PlayerDetail : PanelID::PlayerSetting);
}
void MainUIPanel::OnClickLandBtn() {
  BILog::UserClick("MainUIPanel.LandBtn", "MainUIPanel", "");
  TheMapLeader().TakesTouch(MainButton::Lands);
}

void MainUIPanel::OnClickEnergy() {
  // An empty rule means that there is nothing to tell, and no notice appears.
  const std::string rule = TheMapLeader().TellEnergyRule();
  if (!rule.empty()) NoticeUtils::ShowSimpleNotice(rule);
}

// With a most of 100, an energy of 30 shows the button at full size, 50 shows it small, as half is
// no longer less than half, and 100 hides it. Without an offer it is hidden at any energy.
void MainUIPanel::ShowVideo(int64_t energy, int32_t most) {
  const std::optional<VideoOffer> offer = TheMapLeader().TellVideo();
  constexpr float small = 0.68f;  // as long as there is plenty it only waits at the edge
  window->adBtn->SetActive(offer && energy < most);
  window->adBtn->SetLocalScale(energy < most / 2 ? 1 : small);
  if (offer && window->adPlayCount)
    window->adPlayCount->SetText(Format("{0}/{1}", {offer->seen, offer->limit}));
}
void MainUIPanel::OnClickAdBtn() {
  BILog::UserClick("MainUIPanel.AdBtn", "MainUIPanel", "AdPlay");
  // The count on the button is not touched here; it changes when ShowVideo next runs, on an energy
  // message or when the screen is filled.
  TheMapLeader().WatchVideo();
}

// Items that the player gained fly into the bag.
void MainUIPanel::PlayItemFlyToBagAnimEffect(const ME_ItemFlyToBagAnimEffect& gain) {
  BaseAnimEffectInfo play{.startPos = gain.startPos, .time = 1.5f};
  std::vector<TemplateConfigPtr> flying;
  for (const auto& reward : gain.rewardList) {
    // Rewards that are empty or have no object to show are left out. The others go into both
    // lists: the objects to be moved, and their owners for the monitor.
    TemplateConfigPtr thing = reward ? reward->GetFlyToTargetObject() : nullptr;
    if (!thing || !thing->Obj()) continue;
    play.objList.push_back(thing->Obj());
    flying.push_back(std::move(thing));
  }
  // Returns before the old monitor is stopped, so a gain with nothing to show does not disturb a
  // flight under way.
  if (flying.empty()) return;
  // Must come before the pointer is replaced, as the old monitor can't be reached from here
  // afterwards.
  if (_flyToBagMonitor) _flyToBagMonitor->Stop();
  _flyToBagMonitor = std::make_shared<UITargetPosMonitor>(flying, window->bagScaleContainer);
  play.targetPos = UIUtil::GetUIRootPosition(*window->bagBtnObj);
  // The effect and this panel share the monitor. It has to be set before the next line, which
  // moves play away.
  play.monitor = _flyToBagMonitor;
  AnimEffectManager::Instance().PlayFlyToUIAnimEffect(
      std::move(play), {.cellWidth = 250, .height = 200, .spawnSpeed = 10, .angle = 0.3f});
}

}  // namespace

ProcessorList MainUIModule::ListProcessors() {
  // The first is made a pointer to Processor by hand, so that it has the same type as the three
  // others.
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<MainUIPanel>>()),
             MakeBackCityProcessor(), MakePlayerInfoProcessor(), MakeMarchQueueProcessor());
}

}  // namespace HotFix_Project
