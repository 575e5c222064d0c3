// Who leads the army. The chosen one stands there in person; with him a new army is formed, or the one that
// there is gets another leader.
#include <algorithm>

#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "config/CityTables.h"
#include "config/HeroTables.h"
#include "engine/base/Text.h"
#include "features/armies/ArmyHall.h"
#include "features/armies/ArmyManager.h"
#include "features/armies/ArmyScreens.h"
#include "features/armies/PanelID.h"
#include "features/heroes/HeroCells.h"
#include "features/officials/OfficialModules.h"
#include "model/GameData.h"
#include "schema/messages.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelID.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/KeyValueTexts.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaHero;

namespace {

ArmyGameData& Armies() { return *GameData::Instance().ArmyData; }

// Whoever serves in the city can't march. To lead an army is an office, too.
bool ServesElsewhere(const HeroViewModel& hero) {
  constexpr int32_t expedition = 99;
  const auto* post = Game::Meta::MetaOfficial::Get(HeroGameData::OfficeOf(hero.Id));
  return post && post->mainType != expedition;
}

struct ChooseArmyHeroParts {
  RowsOf<HeroIconItemWindow> heroGrid;
  Ref<Object> hasHeroContainer;
  Ref<UIKeyValueTextComponent> namelv;
  Ref<Label> herotalk;
  Ref<UITextImageScaleComponent> creatArmyBtn;
  Ref<StarRow> stars;
};

class ChooseArmyHeroPanel : public UIPanel<PanelID::ChooseArmyHeroPanel, WindowOf<ChooseArmyHeroParts>> {
  void AddEvent() override {
    OnRow(window->heroGrid, &ChooseArmyHeroPanel::OnHeroTapped);
    OnClick(window->creatArmyBtn, &ChooseArmyHeroPanel::Confirm);
  }

  // It begins with whoever leads the army, or else with the one who would make it strongest.
  void UpdatePanelData() override {
    const auto* param = OpenData<ArmyParamVO>();
    office = param ? ParseInt32(param->officaleId).value_or(0) : 0;
    ArmyHall::Enter(ArmyHall::View::APPOINT_LEFT);
    rows.clear();
    for (const HeroViewModelPtr& hero : GameData::Instance().HeroData->GetHeroList()) {
      auto row = std::make_shared<ChooseArmyHeroViewModel>(
          ChooseArmyHeroViewModel{.heroVO = hero, .notShowArmy = true});
      bool hasOffice = HeroGameData::OfficeOf(hero->Id) != 0;
      rows.insert(hasOffice ? rows.end() : rows.begin(), row);
    }
    ArmyViewModelPtr army = Armies().GetFirstArmyVM();
    const std::string leader = army ? army->ArmyData->heroId.value_or("") : StrongestArmy().leader;
    auto first = std::ranges::find_if(rows, [&](const auto& row) {
      return army || !leader.empty() ? row->heroVO->Id == leader : !ServesElsewhere(*row->heroVO);
    });
    isAnybodyFree = std::ranges::any_of(rows, [](const auto& row) { return !ServesElsewhere(*row->heroVO); });
    Pick(first == rows.end() ? nullptr : first->get());
    window->heroGrid.Show(rows);
    const bool canAsk = isAnybodyFree || picked;
    SetTexts({{window->herotalk, canAsk || rows.empty() ? "officialTextnew"
                                 : rows.size() == 1     ? "leaderServesAlone"
                                                        : "leadersServe"},
              {window->creatArmyBtn->label, canAsk ? "uiChooseLeaderBtn" : "leadersToTheHall"}});
  }
  void OnPanelAnimHideAfter() override {
    UIPanel::OnPanelAnimHideAfter();
    ArmyHall::Leave(id);
  }

  void OnHeroTapped(ChooseArmyHeroViewModel& row, Object&) {
    if (ServesElsewhere(*row.heroVO)) {
      Debug::Log("英雄已任命其他官职.");
      return NoticeUtils::ShowSimpleNotice(LocalizationManager::GetContent("troopToastOther"));
    }
    Pick(&row);
    window->heroGrid->Refresh(-1);
  }

  void Pick(ChooseArmyHeroViewModel* chosen) {
    for (const auto& row : rows) row->select = row.get() == chosen;
    picked = chosen ? chosen->heroVO : nullptr;
    window->hasHeroContainer->SetActive(picked != nullptr);
    window->creatArmyBtn->SetImageDisable(!picked && isAnybodyFree);
    ArmyHall::ShowLeader(picked);
    if (!picked) return;
    const MetaHero* meta = picked->Meta();
    if (!meta) Debug::Log("not find meta hero by id ={0}", picked->MetaID);
    window->namelv->UpdateShowText(meta ? LocalizationManager::GetContent(meta->name) : "",
                                   Format("Lv.{0}", {picked->Level}));
    window->stars->Show(picked->Star, HeroGameData::MostStars(*picked));
  }

  // Ways out

  void Confirm() {
    if (!picked && !isAnybodyFree) return GoToTheHall();
    if (!picked) return NoticeUtils::ShowErrorNotice(LocalizationManager::GetContent("toast005"));
    ArmyViewModelPtr army = Armies().GetFirstArmyVM();
    IMessage order;  // none: he leads it already
    if (!army)
      order = CgArmyCreate{.officialId = office, .heroId = picked->Id};
    else if (army->ArmyData->heroId != picked->Id)
      order = CgArmyEdit{.armyId = army->ArmyData->id.value_or(""),
                         .heroId = picked->Id,
                         .soldier = SoldiersFor(*picked, *army)};
    if (order && !NetManager::Instance().SendOnce(order)) return;
    ArmyManager::Instance().ArymSelectHeroVo = picked;
    OpenOtherPanel(PanelID::ArmyCreatePanel, {}, true);
  }
  // There posts change hands, and new heroes come.
  void GoToTheHall() {
    const bool needsHeroes = rows.size() < 2;
    ArmyManager::Instance().Forget();
    OpenOtherPanel(PanelID::OfficialListPanel,
                   needsHeroes ? OfficialPanelOpenData{CommonOfficial::OfficialFunctionType::Recruit,
                                                       OpenState::RecruitPanel}
                               : OfficialPanelOpenData{{}, OpenState::None},
                   true);
  }
  // Of the men that the army has, those whom he can lead stay.
  static ArmyGameData::Soldiers SoldiersFor(const HeroViewModel& leader, const ArmyViewModel& army) {
    ArmyGameData::Soldiers soldiers;
    const MetaHero* meta = leader.Meta();
    if (!army.ArmyData->soldiers || !meta) return soldiers;
    int32_t room = HeroGameData::GetHeroSoldierMax(leader);
    for (const auto& [id, count] : army.ArmyData->soldiers->datas) {
      const auto* kind = Game::Meta::MetaSoldier::Get(id);
      if (!kind || kind->type != meta->type || room < 1) continue;
      soldiers.Set(id, std::min(count, room));
      room -= std::min(count, room);
    }
    return soldiers;
  }

  // Back to where the army is made, or is still to be found. Nobody has been sent anywhere.
  void OnClickReturnBtnOrMaskAction() override {
    ArmyManager& manager = ArmyManager::Instance();
    if (Armies().GetFirstArmyVM()) {
      OpenOtherPanel(PanelID::ArmyCreatePanel);
    } else if (manager.form.openFrom == NewArmyOpenFrom::NewChooseArmy && manager.form.armySetoutContext) {
      OpenOtherPanel(PanelID::ArmyChoosePanel, *manager.form.armySetoutContext);
    } else {
      manager.Forget();
    }
    HidePanel();
  }

  int32_t office = 0;  // under which the army is formed
  std::vector<std::shared_ptr<ChooseArmyHeroViewModel>> rows;
  HeroViewModelPtr picked;
  bool isAnybodyFree = false;
};

}  // namespace

ProcessorList ChooseArmyHeroModule::ListProcessors() { return New<UIProcessor<ChooseArmyHeroPanel>>(); }

}  // namespace HotFix_Project
