/*
 * Sets up enough of the game to open its dialogs one by one and lays out a button for each.
 * OnStart loads resources, tables and atlas data, creates the game frame, then builds the stage,
 * the tabs and the buttons. A button calls the plain function of its DialogEntry, which sends an
 * event or opens a panel, for instance. A name received through OnMessage is kept until ShowFirst
 * looks it up among the same entries, shortly after the start.
 */
#include "demo/DialogsPage.h"

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "config/ItemTables.h"
#include "config/MetaManager.h"
#include "demo/LocalResources.h"
#include "demo/MenuStage.h"
#include "demo/MotionStage.h"
#include "demo/StyledParts.h"
#include "engine/assets/Resources.h"
#include "engine/base/Global.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/kit/Containers.h"
#include "engine/kit/Controls.h"
#include "engine/scene/Timer.h"
#include "engine/scene/World.h"
#include "features/bag/CostConfirmPanel.h"
#include "features/rewards/TipsPanels.h"
#include "ui/dialogs/AlertPanel.h"
#include "ui/dialogs/ConfirmPanel.h"
#include "ui/dialogs/NoticePanel.h"
#include "ui/dialogs/TipsBubble.h"
#include "ui/dialogs/WaitingPanel.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/UIManager.h"
#include "ui/widgets/UIAtlasSpriteWrapper.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Meta::MetaItem;

namespace {

class DemoModules : public GameFrame {
  Modules ListModules() override {
    return New<NoticeModule, AlertModule, ConfirmModule, WaitingModule, TipsModule>();
  }
};

// `data` goes with the type: here an icon notice brings a std::string, and the hero, soldier and
// building notices a pointer to a const row. std::any keeps the exact type, which is why "gold" is
// wrapped in std::string; a bare literal would be stored as const char*.
void Notice(NoticeTypeEnum type, std::string text, std::any data = {}) {
  GameFrame::DispatchEvent(ME_ShowNotice{.title = "News",
                                         .content = std::move(text),
                                         .scrollTime = 8,
                                         .noticeType = type,
                                         .data = std::move(data)});
}

void Alert(std::string text, int32_t buttons) {
  ShowDialog<ME_AlertPopup>({.title = "Fog of war",
                             .content = std::move(text),
                             .cancelBtn = "Not now",
                             .onOk = [] { NoticeUtils::ShowSimpleNotice("The fog lifts"); },
                             .showMask = buttons});
}

// The closing code is shown in a notice, so one can see what each way out of the dialog reports.
void Confirm(std::string text, int32_t buttons) {
  auto tell = [](int32_t code, const std::any&) {
    NoticeUtils::ShowSimpleNotice(Format("Closed with {0}", {code}));
  };
  ShowDialog<ME_ConfirmPopup>({.title = "Give up land",
                               .content = std::move(text),
                               .okBtn = "Give up",
                               .cacelBtn = "Keep it",
                               .showInfo = buttons,
                               .isDangerous = true,
                               .OnCloseAction = tell});
}

// It points at the castle.
constinit Global<TipsBubble> bubble;
// Looks the castle up at each press, so the scene must hold an object named Castle; its place is
// converted before the bubble gets it.
void ShowBubble() {
  bubble->UpdateShowInfo("Your castle. It grows with every land that you hold, and falls with the last one.",
                         UIUtil::GetScreenWorldPosition(Object::FindInScene("Castle")->Position()));
}

// None of the lambdas captures anything, so each converts to the plain function pointer in
// DialogEntry and the table can be constexpr.
constexpr DialogEntry dialogs[] = {
    {"Notice", [] { Notice(NoticeTypeEnum::SIMPLE_NOTICE, "Your scouts are back from the northern pass"); }},
    {"Long notice",
     [] {
       Notice(NoticeTypeEnum::SIMPLE_NOTICE,
              "The alliance has conquered the bridge at 412, 873, and every member may now cross the river "
              "with his armies");
     }},
    {"Two notices",
     [] {
       Notice(NoticeTypeEnum::SIMPLE_NOTICE, "Copied");
       CallAfter(nullptr, 0.8, [] { NoticeUtils::ShowErrorNotice("Not enough gold"); });
     }},
    {"Error", [] { NoticeUtils::ShowErrorNotice("The name is taken"); }},
    {"Icon notice",
     [] { Notice(NoticeTypeEnum::ICON_NOTICE, "You received 500 gold", std::string("gold")); }},
    {"Hero notice",
     [] {
       Notice(NoticeTypeEnum::ARMY_NOTICE, "Osric has come home with his army",
              Game::Meta::MetaHero::Get(1001));
     }},
    {"Soldier notice",
     [] { Notice(NoticeTypeEnum::TRAIN_NOTICE, "40 pikemen are ready", Game::Meta::MetaSoldier::Get(102)); }},
    {"Building notice",
     [] {
       Notice(NoticeTypeEnum::BUILDING_NOTICE, "The city hall has grown",
              Game::Meta::MetaBuilding::Get(3003));
     }},
    {"Running text",
     [] {
       NoticeUtils::ShowScrollingNotice("Lord Aldwin has taken the crown of the realm", 8);
       NoticeUtils::ShowScrollingNotice("Long live Lord Aldwin!", 6);
     }},
    {"Alert",
     [] {
       Alert("Unlock this block for 300 gold?\nFour lands lie in it.", AlertPanelOpenData::SHOW_INFO_ALL);
     }},
    {"Short alert", [] { Notice(NoticeTypeEnum::CONFIREM_NOTICE, "The season is over."); }},
    {"Confirm",
     [] {
       Confirm("The land and all that stands on it are lost. Soldiers go home.",
               ConfirmPanelOpenData::SHOW_INFO_DEFAULT);
     }},
    {"Three ways out", [] { Confirm("Really?", ConfirmPanelOpenData::SHOW_INFO_ALL); }},
    {"Waiting", [] { ShowDialog<ME_WaitingPopup>({.forceShowTime = 1, .autoHideTime = 3}); }},
    {"Item", [] { PanelUtils::OpenPanel(PanelID::TipsItemPanel, MetaItem::Get(2011)); }},
    {"Equipment",
     [] { PanelUtils::OpenPanel(PanelID::TipsEquipPanel, TipsEquipViewModel{MetaItem::Get(5022), true}); }},
    {"Treasure box", [] { PanelUtils::OpenPanel(PanelID::TipsTreasureBoxPanel, MetaItem::Get(6001)); }},
    {"Tips bubble", ShowBubble},
};

struct Group {
  const char* caption;
  DialogEntries entries;
};
// Built anew for each call. AddButtons and ShowFirst both rely on this order and these captions,
// which serve as the names of the tabs as well.
std::vector<Group> Groups() {
  return {{"Dialogs", dialogs}, {"Flights", MotionStage::Entries()}, {"Menus", MenuEntries()}};
}

// At the bottom of the screen, those of one group at a time.
void AddButtons(Object& layer) {
  Object& area = Object::Create("Buttons");
  AttachChild(layer, area);
  std::vector<Ref<Object>> pages;
  std::vector<std::string> captions;
  for (const Group& group : Groups()) {
    Widget& place = AddChild<Widget>(area, group.caption);
    // Every group's place has the same anchors, so the places lie over one another and the tabs
    // decide which is seen.
    place.SetRawPivot(Pivot::Bottom);
    place.leftAnchor = {&layer, 0, 40};
    place.rightAnchor = {&layer, 1, -40};
    place.bottomAnchor = {&layer, 0, 30};
    place.object.Add<Flow>().alignment = Pivot::Center;
    for (const DialogEntry& entry : group.entries) {
      Object& button = Object::Create(entry.caption);
      AttachChild(place.object, button);
      Styled::MakeButton(button, entry.caption, true).onClick.Add(entry.action);
    }
    // Both lists grow in step, so a tab and its page share an index.
    pages.emplace_back(&place.object);
    captions.push_back(group.caption);
  }
  Widget& bar = AddChild<Widget>(area, "Tabs");
  bar.leftAnchor = {&layer, 0, -20};
  bar.topAnchor = {&layer, 1, -250};  // below the running text
  TabGroup& tabs = Styled::MakeTabs(bar.object, captions);
  tabs.pages = pages;
  // Follows the assignment of the pages, so that the first tab has a page to show.
  tabs.Select(0, false);
}

}  // namespace

void DialogsPage::OnStart() {
  // Resources come first because the steps below load from them. The tables must be read before an
  // entry is pressed: MetaItem::Get throws std::logic_error until then.
  UseLocalResources();
  LocalizationManager::Init();
  MetaManager::Init("Config");
  // Without the index the page goes on, only without this atlas data.
  if (const auto* index = Resources::Load<TextAsset>("Res/Atlas/Index"))
    UIAtlasSpriteInfoManager::Instance().InitAtlasInfo(index->Text());
  GameFrame::Create<DemoModules>();
  Object& layer = UIManager::GetInst()->uiLayer->object;
  if (const auto* stage = Resources::Load<Template>("pages/dialogs/stage")) {
    Object& places = stage->Instantiate(&layer);
    places.SetLayerBelow(layer.layer);
    places.Get<Widget>()->SetAnchor(&layer);
  }
  AddButtons(layer);
  TheNoticeData().ShowNotice = true;
  PanelUtils::OpenPanel(PanelID::NoticePanel);
  constexpr double loadingTime = 0.2;
  // ShowFirst runs once, so a "Show" message has to arrive before this time is over.
  CallAfter(this, loadingTime, {this, &DialogsPage::ShowFirst});
}

void DialogsPage::OnMessage(std::string_view method, std::string_view text) {
  if (method == "Show") first = text;
}

void DialogsPage::ShowFirst() {
  // An empty text would match the very first entry, as every caption starts with it.
  if (first.empty()) return;
  // Case doesn't matter and the first match wins: "t" opens "Two notices", which stands before
  // "Three ways out".
  for (const Group& group : Groups())
    for (const DialogEntry& entry : group.entries)
      if (ToLowerAscii(entry.caption).starts_with(ToLowerAscii(first))) {
        // Brings the entry's own group into view before its action runs.
        TheWorld().FindComponent<TabGroup>()->Select(group.caption);
        return entry.action();
      }
  LogError("The page has no \"" + first + "\"");
}

}  // namespace HotFix_Project
