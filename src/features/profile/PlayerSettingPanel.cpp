// The settings of this device: which news the player wants, whether there are music and sounds, and its language.
// Each page is a list of switches.
#include <array>

#include "Code/Framework/core/Entrance.h"
#include "Code/Framework/core/GamePrefs.h"
#include "Code/Framework/resources/AudioManager.h"
#include "Code/Framework/texts/Localization.h"
#include "config/TextTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/profile/LordInfoGameData.h"
#include "features/profile/ProfileModules.h"
#include "model/GameData.h"
#include "model/PlayerGameInfo.h"
#include "net/ServerConfig.h"
#include "ui/GameSounds.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using Frame::Utils::GamePrefs;

namespace {

// One switch in a list. Hint and state are functions, so that redrawing a row asks for them
// afresh. An empty hint and a null flag mean that the row has none. Saving and redrawing after
// touch is left to PlayerSettingPanel::Touch.
struct Setting {
  std::string name;
  std::function<std::string()> hint;
  std::function<bool()> isOn;
  std::function<void()> touch;
  const char* flag = nullptr;
};
using Page = std::vector<Setting>;

// Which news the player wants, which nobody but the screen hears of. While it is open it keeps the first switch and
// the last one, which turns all; the others are on again when the page comes back.
using NewsSwitches = std::array<bool, 7>;
Page News(NewsSwitches& kept) {
  constexpr const char* texts[][2] = {{"setting019", "setting020"}, {"setting021", "setting022"},
                                      {"setting023", "setting024"}, {"setting025", "setting026"},
                                      {"setting027", "setting028"}, {"setting029", "setting030"},
                                      {"setting031", "setting032"}};
  // The page works on its own copy, shared by its lambdas. A touch on a middle switch changes only
  // this copy, and the next page starts from kept again.
  auto shown = std::make_shared<NewsSwitches>(kept);
  Page page;
  for (const auto& [name, hint] : texts) {
    // The switch's place in the page is its index in the array, so texts may not have more rows
    // than NewsSwitches has places. The reference stays valid because the isOn lambda beside it
    // holds the shared array.
    bool& mine = (*shown)[page.size()];
    page.push_back({LocalizationManager::GetContent(name),
                    [hint] { return LocalizationManager::GetContent(hint); }, [shown, &mine] { return mine; },
                    [&mine] { mine = !mine; }});
  }
  // The new value is the reverse of the kept one and is written to both arrays, so the switch
  // shows it now and when the page is built again.
  page.front().touch = [shown, &kept] { kept.front() = shown->front() = !kept.front(); };
  page.back().touch = [shown, &kept] {
    // The last switch decides for all: if it was on, all seven go off, whatever the middle ones
    // showed, and the next touch puts all on. Copying kept into the page's array makes the rows
    // follow.
    kept.fill(!kept.back());
    *shown = kept;
  };
  return page;
}

// The parameter is not used; it is there so that the function fits the list pointer in pages.
Page Sounds(NewsSwitches&) {
  constexpr const char* music = "BG_MUSIC";  // what each scene asks when it begins
  auto isOn = [] { return GamePrefs::GetBool(music, true); };
  return {{LocalizationManager::GetContent("音乐"),
           {},
           isOn,
           [=] {
             GamePrefs::SetBool(music, !isOn());
             // Reads the preference back, so it has to follow SetBool; before it, the music would
             // get the old value.
             Frame::Entrance::audioManager->SetMusicEnable(isOn());
           }},
          {LocalizationManager::GetContent("音效"), {}, &GameSounds::AreOn, [] {
             GameSounds::TurnOn(!GameSounds::AreOn());
           }}};
}

// The next start speaks the chosen one.
Page Languages(NewsSwitches&) {
  static constexpr auto isSpoken = [](const std::string& name) {
    return LocalizationManager::SymmetryLanguage(name) == LocalizationManager::CurrentLanguage();
  };
  static constexpr auto isChosen = [](const std::string& name) {
    const std::string next = GamePrefs::GetString(LocalizationConst::LOCALIZATION_LANGUAGE);
    // As long as no language is stored, the one now spoken counts as chosen.
    return next.empty() ? isSpoken(name) : LocalizationManager::SymmetryLanguage(name) == next;
  };
  Page page;
  for (const auto& row : Game::Meta::MetaLanguage::GetAll())
    page.push_back({row.type,
                    [name = row.type] {
                      // True only for a language that was picked but is not spoken yet. If the
                      // game runs in Chinese and English is picked, the English switch is on with
                      // this hint, and the Chinese one is off without it.
                      const bool waits = isChosen(name) && !isSpoken(name);
                      return waits ? LocalizationManager::GetContent("languageWaits") : "";
                    },
                    [name = row.type] { return isChosen(name); },
                    [name = row.type] {
                      LocalizationManager::SetLanguageByPrefs(name);
                      NoticeUtils::Tell("语言更改为{0}, 重启游戏之后方可生效", name);
                    },
                    row.type == "简体中文" ? "CN" : "GB"});
  return page;
}

struct SettingParts {
  Ref<Label> nameLbl, desc;
  Ref<Object> toggle;
  Ref<SpriteWidget> flag;
};
class SettingRow : public RowOf<SettingParts, Setting> {
  void Show(Setting& setting) override {
    nameLbl->SetText(setting.name);
    // Calling an empty std::function would throw, and the switches for music and sounds have no
    // hint.
    const std::string hint = setting.hint ? setting.hint() : "";
    desc->SetText(hint);
    desc->object.SetActive(!hint.empty());
    toggle->SetActive(setting.isOn());
    // Set either way, so a row that showed a flag does not keep it for a setting without one.
    flag->object.SetActive(setting.flag != nullptr);
    if (setting.flag) flag->SetSpriteName(setting.flag);
  }
  void ShowSelected(bool) override {}  // the switch tells enough
};

struct PlayerSettingParts {
  Ref<Label> titleLabel, allianceName, idLabel;
  Ref<SpriteWidget> headTexture, picture;  // his portrait; behind the switches, what they are about
  Ref<UIToggleGroup> tab;
  RowsOf<SettingRow> settings;
};

class PlayerSettingPanel : public UIPanel<PanelID::PlayerSetting, WindowOf<PlayerSettingParts>> {
  // The place in this table is the number of the tab. UpdatePanelData counts on the order when it
  // names news as 0 and sounds as 1.
  static constexpr struct {
    const char *title, *picture;
    Page (*list)(NewsSwitches&);
  } pages[] = {{"消息", "", News}, {"声音", "music", Sounds}, {"lianmengText013", "language", Languages}};

  void InitLanguage() override {
    SetTexts({{window->titleLabel, "设置"}});
    for (int32_t page = 0; page < static_cast<int32_t>(std::size(pages)); page++)
      window->tab->SetTitle(page, LocalizationManager::GetContent(pages[page].title));
  }
  void AddEvent() override {
    OnEvent(window->tab, &UIToggleGroup::onSelect, &PlayerSettingPanel::ShowPage);
    OnRow(window->settings, &PlayerSettingPanel::Touch);
    window->tab->IsActive = true;
  }
  void UpdatePanelData() override {
    ShowLord();
    window->tab->SetOptionDisabled(0, !HasServer());
    // Must come before a tab is selected, since News copies this array when it builds its page.
    // The switches are thus all on whenever the panel is filled.
    news.fill(true);
    // Without a server the news page is disabled, so the panel begins with the sounds.
    window->tab->SetOption(HasServer() ? 0 : 1, true);
  }
  // Only portrait, name and ID can differ after a new login; the page and its switches are left
  // alone.
  void OnLoggedInAgain() override { ShowLord(); }

  // The game on the device has no server that could tell news, or that would know a name.
  static bool HasServer() { return BaseUIProcessor::HasPanel(PanelID::PlayerDetail); }
  // Without a server, name and ID stay blank, but the portrait is still set, since Head has a
  // standard one to give.
  void ShowLord() {
    const bool hasServer = HasServer();
    const LordInfoGameData& lord = *GameData::Instance().LordInfoData;
    window->headTexture->SetSpriteName(lord.Head());
    window->allianceName->SetText(hasServer ? lord.Name() : "");
    window->idLabel->SetText(hasServer
                                 ? Format("ID {0} · {1} {2}", {PlayerGameInfo::Instance().userId,
                                                               LocalizationManager::GetContent("setting018"),
                                                               TheServerConfig().SERVER_ID})
                                 : "");
  }

  void ShowPage(Object&, int32_t page, bool) {
    // The page is built anew at each selection. Its lambdas may refer to news, which is why that
    // array belongs to the panel and not to the page.
    window->settings.Show(pages[page].list(news));
    window->picture->SetSpriteName(pages[page].picture);
  }
  void Touch(Setting& setting, Object&) {
    setting.touch();
    GamePrefs::Save();  // a phone may end the game without a word
    // Comes last so that the rows read what the touch has changed. One touch can alter other rows,
    // too: the last news switch sets all, and a new language turns the former one off.
    window->settings->Refresh(-1);
  }

  // All off only until UpdatePanelData fills it.
  NewsSwitches news{};
};

}  // namespace

ProcessorList PlayerSettingModule::ListProcessors() { return New<UIProcessor<PlayerSettingPanel>>(); }

}  // namespace HotFix_Project
