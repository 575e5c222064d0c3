// All soldiers, level by level, and how strong they are together. Whoever trains more of them can be replaced.
#include <algorithm>

#include "config/HeroTables.h"
#include "config/ResourceUtils.h"
#include "features/armies/SoldierCard.h"
#include "features/officials/OfficialModules.h"
#include "features/officials/OfficialViewUtils.h"
#include "features/officials/PanelID.h"
#include "model/GameData.h"
#include "schema/messages/city.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using Game::Protocols::GcOfficialAppoint;

namespace {

struct ArmyListParts {
  Ref<Label> title, powerLabel, powerValue;
  Ref<UITextImageComponent> addOfficaleBtn, officaleInfoBtn;
  RowsOf<SoldierTrainingVerticalScrollItemDataWindow> resultContentTableList;
};

// Each update rebuilds the list from the soldier table, while the buttons only start an
// appointment or tell a notice.
class ArmyListPanel : public UIPanel<PanelID::ArmyListPanel, WindowOf<ArmyListParts>> {
  void InitLanguage() override {
    SetTexts({{window->title, "public858"},
              {window->powerLabel, "training012"},
              {window->addOfficaleBtn->label, "officialBtnAppoint"},
              {window->officaleInfoBtn->label, "officialInfo"}});
  }
  void AddEvent() override {
    // The notice is told only when Appoint returns false; a successful appointment is reported
    // later by OnAppointed.
    OnClick(window->addOfficaleBtn, [] {
      if (!OfficialViewUtils::Appoint(CommonOfficial::OfficialFunctionType::Train))
        NoticeUtils::Tell("officialTextBuy");
    });
    OnClick(window->officaleInfoBtn, [] { NoticeUtils::Tell("显示英雄信息"); });
    // OnAppointed takes no parameter from which the message type could be deduced, so the type is
    // named here.
    OnMessage<GcOfficialAppoint>(&ArmyListPanel::OnAppointed);
  }
  void UpdatePanelData() override {
    window->powerValue->SetText(
        ResourceUtils::GetResourceShowStr(GameData::Instance().SoldierData->GetSoldierPower()));
    std::vector<SoldierTraningVerticalViewModel> levels;
    // Each level gets one row, however many kinds of soldier share it: kinds of levels 1, 1 and 2
    // give the rows 1 and 2. The first kind of a level decides where its row stands, so the rows
    // follow the order of the table and are not sorted by level.
    for (const auto& kind : Game::Meta::MetaSoldier::GetAll())
      if (std::ranges::find(levels, kind.level, &SoldierTraningVerticalViewModel::Level) == levels.end())
        levels.push_back({kind.level});
    window->resultContentTableList.Show(levels);
  }
  void OnAppointed() { NoticeUtils::Tell("officialToastAlready"); }
};

}  // namespace

// The panel's type is local to this file, so OfficaleListModule gets its processor through this
// function.
std::unique_ptr<Processor> MakeArmyListProcessor() { return std::make_unique<UIProcessor<ArmyListPanel>>(); }

}  // namespace HotFix_Project
