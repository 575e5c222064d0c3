// Reports: a battle with both sides' soldiers and rounds, and scouts at the player's walls.
#include "Code/Framework/resources/LoadTextureComponent.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/ResourceUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/armies/ArmySoldierItemData.h"
#include "features/heroes/HeroCells.h"
#include "features/mail/BattleReport.h"
#include "features/mail/MailScreens.h"
#include "features/mail/MailViews.h"
#include "features/rewards/RewardRows.h"
#include "map/camera/CameraUtils.h"
#include "schema/client.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"
#include "ui/widgets/UIUtils.h"

namespace HotFix_Project {

using namespace Engine;

namespace {

// A place on the map. A tap goes there, away from all screens.
void LinkToPlace(UITextImageScaleComponent& button, Vector2Int place) {
  button.label->SetText(UIUtil::GetUILabelCoordinateString(place.x, place.y));
  OnTap(button, [place] { CameraUtils::JumpToPos(place, true); });
}

std::string PowerText(float power) { return ToText(SaturateToInt64(power)); }
std::string LossText(const BattleSoldiers& lost) { return (lost.count > 0 ? "-" : "") + ToText(lost.count); }

template <class Parts>
class PartWindow : public WindowOf<Parts, BasePanelWindow> {
 public:
  explicit PartWindow(Object* place) { this->InitShow(place); }
};

struct BattleSideParts {
  Ref<SpriteWidget> head;
  Ref<Label> nameLabel, aliasLabel, versusLabel, goneLabel;
  Ref<UITextImageScaleComponent> placeBtn;  // where they came from
  RowsOf<UIHeroItemData> heroGrid;
};
class BattleSideWindow : public PartWindow<BattleSideParts> {
 public:
  using PartWindow::PartWindow;

  void Wait(bool hasWon) {
    head->SetSpriteName("hero");
    nameLabel->SetText("…");
    aliasLabel->SetText("");
    goneLabel->SetText("");
    placeBtn->object.SetActive(false);
    versusLabel->SetText(LocalizationManager::GetContent(hasWon ? "emailBattle015" : "emailBattle016"));
    heroGrid.Show(std::vector<HeroViewModelPtr>());
  }
  void Show(const BattleSide& side) {
    head->SetSpriteName(side.head.empty() ? "hero" : side.head);
    nameLabel->SetText(side.name);
    aliasLabel->SetText(side.allianceAlias.empty() ? "" : "[" + side.allianceAlias + "]");
    placeBtn->object.SetActive(true);
    LinkToPlace(*placeBtn, side.place);
    goneLabel->SetText(LossText(side.gone));
    heroGrid.Show(side.hero ? std::vector{side.hero} : std::vector<HeroViewModelPtr>());
  }
};

// Those who fought, were left, fell or were wounded, of both sides.
struct BattleSoldiersParts {
  Ref<Label> titleLabel, myLabel, youLabel;
  RowsOf<ArmySoldierItemData> myGrid, youGrid;
};
class BattleSoldiersWindow : public PartWindow<BattleSoldiersParts> {
 public:
  BattleSoldiersWindow(Object* place, const char* title) : PartWindow(place) {
    SetTexts({{titleLabel, title}});
  }
  void Show(const BattleSoldiers& mine, const BattleSoldiers& enemies) {
    go->SetActive(!mine.rows.empty() || !enemies.rows.empty());
    myGrid.Show(mine.rows);
    youGrid.Show(enemies.rows);
  }
  void ShowPower(float mine, float enemies) {
    myLabel->SetText(PowerText(mine));
    youLabel->SetText(PowerText(enemies));
  }
  void ShowLoss(const BattleSoldiers& mine, const BattleSoldiers& enemies) {
    Show(mine, enemies);
    myLabel->SetText(LossText(mine));
    youLabel->SetText(LossText(enemies));
  }
};

struct BattleRoundParts {
  Ref<Label> round, myValue, youValue;
  Ref<ProgressBar> Progress;
};
class MailFightBattleRoundItemData : public RowOf<BattleRoundParts, BattleRound> {
  void Show(BattleRound& shown) override {
    round->SetText(LocalizationManager::GetContent("public354", shown.round));
    myValue->SetText(ToText(shown.myPower));
    youValue->SetText(ToText(shown.enemyPower));
    Progress->SetValue(shown.MyShare());
  }
};

struct MailFightDetailParts {
  Ref<Label> titleLabel, timeLabel, hintLabel;
  Ref<UITextImageScaleComponent> placeBtn, battleDetailBtn, literalDetailBtn;
  Ref<TextureWidget> scene;
  Ref<SpriteWidget> ribbon;
  Ref<Object> battleAllInfo;             // what one needn't read
  Ref<Object> mySide, youSide, details;  // the details: all below the two who met
  Ref<Object> rewardInfo;
  Ref<Label> rewardTitle, fightAllTitleLabel, fightAllMyLabel, fightAllYouLabel, roundTitleLabel;
  RowsOf<RewardItemData> rewardGrid;
  Ref<Object> engage, after, gone, wound, rounds;
  RowsOf<MailFightBattleRoundItemData> roundGrid;
};

class MailFightDetailPanel : public MailBaseDetailPanel, private PartWindow<MailFightDetailParts> {
 public:
  explicit MailFightDetailPanel(Object& place)
      : PartWindow(&place),
        me(mySide),
        enemy(youSide),
        fought(engage, "emailBattle017"),
        left(after, "emailBattle018"),
        fallen(gone, "emailBattle076"),
        wounded(wound, "emailBattle077") {
    SetTexts({{rewardTitle, "public2010"},
              {battleDetailBtn->label, "emailBattle020"},
              {literalDetailBtn->label, "emailBattle021"},
              {fightAllTitleLabel, "public858"},
              {roundTitleLabel, "emailBattle065"}});
    OnTap(*battleDetailBtn, [this] { battleAllInfo->SetActive(!battleAllInfo->IsActive()); });
    OnTap(*literalDetailBtn, [] { Notice("public078"); });
  }

  // Nothing of the last report stays.
  void UpdatePanelData(const MailPtr& mail) override {
    titleLabel->SetText(mail->previewTitle);
    picture.LoadTexture(mail->BattleSucess ? "Res/Shared/Materials/Mail/youjian_xbj001.asset"
                                           : "Res/Shared/Materials/Mail/youjian_xbj002.asset");
    ribbon->SetSpriteName(mail->BattleSucess ? "ribbonTeal" : "ribbon");
    timeLabel->SetText(mail->MailTime());
    me.Wait(mail->BattleSucess);
    enemy.Wait(!mail->BattleSucess);
    placeBtn->object.SetActive(false);
    details->SetActive(false);
    hintLabel->object.SetActive(true);
    hintLabel->SetText("…");
  }

  void UpdateMail(const BattleReport* report) override {
    if (!report) return hintLabel->SetText(LocalizationManager::GetContent("mailNoReport"));
    hintLabel->object.SetActive(false);
    timeLabel->SetText(MailUtils::GetMailTime(report->createTime));
    placeBtn->object.SetActive(true);
    LinkToPlace(*placeBtn, report->place);
    me.Show(report->mine);
    enemy.Show(report->enemy);
    details->SetActive(true);
    battleAllInfo->SetActive(true);
    fightAllMyLabel->SetText(ChangeText(report->mine));
    fightAllYouLabel->SetText(ChangeText(report->enemy));
    fought.Show(report->mine.fought, report->enemy.fought);
    fought.ShowPower(report->mine.power, report->enemy.power);
    left.Show(report->mine.left, report->enemy.left);
    left.ShowPower(report->mine.left.power, report->enemy.left.power);
    fallen.ShowLoss(report->mine.gone, report->enemy.gone);
    wounded.ShowLoss(report->mine.wounded, report->enemy.wounded);
    rounds->SetActive(!report->rounds.empty());
    roundGrid.Show(report->rounds);
    rewardInfo->SetActive(!report->rewards.empty());
    rewardGrid.Show(report->rewards);
  }

 private:
  // How strong they were, and what of it is gone.
  static std::string ChangeText(const BattleSide& side) {
    const float lost = side.power - side.left.power;
    return Format(lost >= 0 ? "{0} [A8322A]-{1}[-]" : "{0} [4E7A2E]+{1}[-]",
                  {PowerText(side.power), PowerText(std::fabs(lost))});
  }

  LoadTextureComponent picture{scene};
  BattleSideWindow me, enemy;
  BattleSoldiersWindow fought, left, fallen, wounded;
};

struct MailFightDetailDetectedParts {
  Ref<Label> titleLabel, timeLabel, tipLabel;
  Ref<UITextImageScaleComponent> placeBtn;
};
class MailFightDetailByInvestigationPanel : public MailBaseDetailPanel,
                                            private PartWindow<MailFightDetailDetectedParts> {
 public:
  explicit MailFightDetailByInvestigationPanel(Object& place) : PartWindow(&place) {}

  void UpdatePanelData(const MailPtr& mail) override {
    const Client::ReconJsonContent* recon = mail->ReconInfo.get();
    titleLabel->SetText(mail->previewTitle);
    timeLabel->SetText(recon ? MailUtils::GetMailTime(recon->time) : mail->MailTime());
    tipLabel->SetText(mail->PreviewText);
    placeBtn->object.SetActive(recon);
    if (recon) LinkToPlace(*placeBtn, {recon->x, recon->y});
  }
};

}  // namespace

std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailPanel(Object& place) {
  return std::make_unique<MailFightDetailPanel>(place);
}
std::unique_ptr<MailBaseDetailPanel> MakeMailFightDetailByInvestigationPanel(Object& place) {
  return std::make_unique<MailFightDetailByInvestigationPanel>(place);
}

}  // namespace HotFix_Project
