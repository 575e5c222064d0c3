// The banner that an alliance fights under, and the badge on it: chosen from all that there are, and paid
// for.
#include "Code/Framework/texts/Localization.h"
#include "config/AllianceTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/PanelID.h"
#include "features/resources/CurrencyGameData.h"
#include "model/GameData.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/lists/UIToggleGroup.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaAllianceSetting;

namespace {

struct FlagParts {
  Ref<SpriteWidget> flagImg;
};
// The record is the sprite name itself, so the same row serves banners and badges.
class FlagItemWindow : public RowOf<FlagParts, std::string> {
  void Show(std::string& sprite) override { flagImg->SetSpriteName(sprite); }
};

struct AllianceFlagParts {
  Ref<Label> titleTextLabel, cancelTextLabel, okTextLabel;
  Ref<UIToggleGroup> tabs;  // banners, badges
  Ref<Object> cancelBtn, okBtn;
  Ref<SpriteWidget> flagCurrentImg;  // the banner or the badge, as the tab says
  RowsOf<FlagItemWindow> flagGrid;
};

// Works on a draft: touches change chosen, while current keeps what the alliance has. The price
// and the check for outside changes both come from comparing with current.
class AllianceFlagPanel : public UIPanel<PanelID::AllianceFlagPanel, WindowOf<AllianceFlagParts>> {
  // Compared as a whole in OnAllianceTold; Cost compares the two fields one by one.
  struct Sprites {
    std::string banner, badge;
    bool operator==(const Sprites&) const = default;
  };

  void InitLanguage() override {
    SetTexts({{window->titleTextLabel, "lianmengText008"},
              {window->cancelTextLabel, "heroText002"},
              {window->okTextLabel, "public678"}});
    window->tabs->SetTitle(0, LocalizationManager::GetContent("旗帜"));
    window->tabs->SetTitle(1, LocalizationManager::GetContent("徽章"));
  }
  void AddEvent() override {
    OnEvent(window->tabs, &UIToggleGroup::onSelect, &AllianceFlagPanel::ShowChoice);
    OnRow(window->flagGrid, &AllianceFlagPanel::Choose);
    OnClick(window->cancelBtn, &AllianceFlagPanel::HidePanel);
    OnClick(window->okBtn, &AllianceFlagPanel::Confirm);
    OnMessage<GcAllianceEnter>(&AllianceFlagPanel::OnAllianceTold);
    window->tabs->IsActive = true;
  }
  // The signs must be set before the tab, since from here ShowSigns is reached only through the
  // tab's onSelect, and it reads chosen.
  void UpdatePanelData() override {
    chosen = current = Present();
    window->tabs->SetOption(0, true);
  }
  void OnLoggedInAgain() override {}
  // What is chosen stays so, unless the alliance has other signs since.
  void OnAllianceTold() {
    // An answer with the same signs leaves a half-made choice alone. If either sign differs, both
    // drafts are dropped, because the price would be reckoned from signs that no longer hold.
    const Sprites now = Present();
    if (now == current) return;
    chosen = current = now;
    ShowSigns();
  }
  // Without an alliance it gives back current, so OnAllianceTold sees no change and keeps the
  // choice.
  Sprites Present() const {
    const auto& alliance = TheAllianceData().SelectAlliance;
    return alliance ? Sprites{alliance->banner.value_or(""), alliance->badge.value_or("")} : current;
  }

  bool IsBannerTab() const { return window->tabs->Current() == 0; }
  void ShowChoice(Object&, int32_t, bool) { ShowSigns(); }
  void ShowSigns() {
    const auto& setting = *MetaAllianceSetting::Inst();
    window->flagCurrentImg->SetSpriteName(IsBannerTab() ? chosen.banner : chosen.badge);
    window->flagGrid.Show(IsBannerTab() ? setting.allianceBannerInitial : setting.allianceBadgeInitial);
  }
  // Changes only the sign of the open tab; what was chosen on the other tab stays and is ordered
  // along with it.
  void Choose(std::string& sprite, Object&) {
    (IsBannerTab() ? chosen.banner : chosen.badge) = sprite;
    window->flagCurrentImg->SetSpriteName(sprite);
  }
  // Each changed sign is paid for by itself. If a banner costs 200 and a badge 100, changing both
  // costs 300, and going back to the present banner leaves 100.
  int32_t Cost() const {
    const auto& setting = *MetaAllianceSetting::Inst();
    return (chosen.banner != current.banner ? setting.changeFlagConsume : 0) +
           (chosen.badge != current.badge ? setting.changeBadge : 0);
  }

  // The right is checked first, then the gold; each has its own notice. Nothing is deducted here.
  void Confirm() {
    if (!TheAllianceData().Allows(UnionClassAuthority::UpdateAllianceFlag)) return;
    int64_t have = GameData::Instance().CurrencyData->GetCurrencyCount(GameCurrencyEnum::CURRENCY_GIVE_GOLD);
    if (have < Cost()) return NoticeUtils::Refuse("金币不足，无法修改");
    // Must be set before sending, as OnChanged reads it when the answer comes and chosen may have
    // moved on by then.
    ordered = chosen;
    SendThen(CgAllianceUpdateBanner{.banner = chosen.banner, .badge = chosen.badge},
             &AllianceFlagPanel::OnChanged);
  }
  // Writes the ordered signs into the shared summary, so whoever holds the same pointer sees them
  // without asking again. If there is no summary, the panel just closes.
  void OnChanged() {
    if (const auto& alliance = TheAllianceData().SelectAlliance) {
      alliance->banner = ordered.banner;
      alliance->badge = ordered.badge;
    }
    HidePanel();
  }

  // Equal after opening, and again whenever OnAllianceTold takes over new signs.
  Sprites current, chosen;
  Sprites ordered;  // last; he may touch others while he waits
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceFlagProcessor() {
  return std::make_unique<UIProcessor<AllianceFlagPanel>>();
}

}  // namespace HotFix_Project
