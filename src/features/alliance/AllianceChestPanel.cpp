// The alliance's treasure chests. Whoever is active opens one after the other; how much is in them depends on
// what all have done together.
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/Parsing.h"
#include "config/AllianceTables.h"
#include "config/ItemTables.h"
#include "engine/base/Text.h"
#include "engine/kit/Controls.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "features/rewards/RewardRows.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/RowsOf.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Game::Meta::MetaAllianceSetting;
using Member = std::shared_ptr<MAllianceMemberData>;

namespace {

// Activity and the bar in ShowChests both use it. The division in Activity drops the rest, so 57
// points show as 5.
constexpr int32_t _vitalityNumv = 10;  // of the server's points make one that is shown

// What a screen shows of a reward, as "3-1001-5": a kind, an id and a count.
RewardList ViewOf(int32_t reward) {
  // A reward without a row gives an empty list. An entry with fewer than three parts is left out.
  // "3-1001-5" becomes GetReward(1001, 5, kind 3), so the kind is first in the text but last in
  // the call.
  RewardList list;
  const auto* row = Game::Meta::MetaReward::Get(reward);
  // The choice makes a temporary copy of the view, which the loop keeps alive until it ends.
  for (const std::string& thing : row ? row->view : std::vector<std::string>())
    if (const auto parts = Frame::Utils::SplitLeniently<int32_t>(thing, "-", false); parts.size() >= 3)
      list.push_back(RewardUtils::GetReward(parts[1], parts[2], static_cast<RewardTypeEnum>(parts[0])));
  return list;
}

std::string Activity(int32_t vitality) {
  return Format("{0}/{1}", {vitality / _vitalityNumv, MetaAllianceSetting::Inst()->AllianceActiveMax});
}

struct BoxMemberData {
  Member member;
  int32_t Index = 0;  // in the ranking, from 1
};
struct RankingRowParts {
  Ref<SpriteWidget> numberImg, listHeadImg;
  Ref<Label> nameLabel, numberLabel, playerNumberLabel;
};
class TreasureChestPlayerItemWindow : public RowOf<RankingRowParts, BoxMemberData> {
  // Rows with a medal show its sprite and no number; for the others the medal name is empty and
  // the number stands in its place.
  void Show(BoxMemberData& row) override {
    std::string medal = AllianceUtils::GetBoxPanelMemberIndex(row.Index);
    numberImg->SetEnabled(!medal.empty());
    numberImg->SetSpriteName(medal);
    playerNumberLabel->SetText(medal.empty() ? ToText(row.Index) : "");
    listHeadImg->SetSpriteName(row.member->head.value_or(""));
    nameLabel->SetText(row.member->name.value_or(""));
    numberLabel->SetText(Activity(row.member->vitality.value_or(0)));
  }
};

// One chest as ShowChests last worked it out. Place serves three ends: it is the index in chests,
// the bit in the Status of TheAllianceData and the index sent to the server. The order of the
// table must therefore be kept.
struct BoxData {
  int32_t Place = 0;  // from 0, as the server counts
  int32_t Share = 0;  // of all activity, in hundredths
  bool IsUnlocked = false, IsOpened = false;
  RewardList Rewards;
};
struct ChestParts {
  Ref<Widget> place;
  Ref<SpriteWidget> icon;
  Ref<Object> glow, openedMark;
  Ref<Label> shareLabel;
};
class ChestWindow : public RowOf<ChestParts, BoxData> {
  // A locked chest is disabled, one that can be opened glows, and an opened one has its own sprite
  // and mark. The glow needs both flags, or it would stay on after the opening.
  void Show(BoxData& chest) override {
    // It stands where the bar has to come to.
    place->leftAnchor.relative = place->rightAnchor.relative = static_cast<float>(chest.Share) / 100;
    icon->SetDisabled(!chest.IsUnlocked);
    icon->SetSpriteName(chest.IsOpened ? "emptyTreasure" : "treasure");
    glow->SetActive(chest.IsUnlocked && !chest.IsOpened);
    openedMark->SetActive(chest.IsOpened);
    shareLabel->SetText(ToText(chest.Share));
  }
};

struct AllianceTreasureChestParts {
  Ref<Label> titleTextLabel, topLeftLabel, buttomNumberLabel, buttomLabel, buttomNameLabel, contentLabel;
  Ref<SpriteWidget> headImg;
  Ref<ProgressBar> bar;
  RowsOf<ChestWindow> chests;
  RowsOf<RewardItemData> awardGridList;  // what the chosen chest holds
  RowsOf<TreasureChestPlayerItemWindow> grid;
};

// Everything on the chests is drawn by ShowChests, from the table, the Status and Vitality in
// TheAllianceData, and the rate in state. The handlers only change one of these and call it again.
class AllianceTreasureChestPanel
    : public UIPanel<PanelID::AllianceTreasureChestPanel, WindowOf<AllianceTreasureChestParts>> {
  void InitLanguage() override {
    SetTexts({{window->titleTextLabel, "联盟宝箱"}, {window->buttomLabel, "Tips:消耗体力"}});
  }
  void AddEvent() override {
    OnRow(window->chests, &AllianceTreasureChestPanel::ClickBaoXiangBtn);
    OnMessage(&AllianceTreasureChestPanel::AllianceBox);
    OnMessage(&AllianceTreasureChestPanel::AllianceBoxReceive);
  }
  void UpdatePanelData() override {
    // Until the answer comes the rate is 1, so rewards show the counts of the table. The choice of
    // the last visit is dropped, and the first unopened chest is shown instead.
    state = {.rate = 1};
    chosen.reset();
    ShowChests();
    Ask(CgAllianceBox{});
  }
  void OnLoggedInAgain() override { AskAgain(); }

  void AllianceBox(const GcAllianceBox& answer) {
    // A copy, because the members are sorted in place and the answer is const.
    state = answer;
    // The most active come first. Among equals the negated time puts the smaller vitalityTime
    // ahead: 80 points at time 500 rank before 80 points at time 900. Members equal in both keep
    // the server's order.
    std::ranges::stable_sort(state.members, std::greater(), [](const Member& member) {
      return std::pair(member->vitality.value_or(0), -member->vitalityTime.value_or(0));
    });
    std::vector<BoxMemberData> ranking;
    // The size is read before the row is added, so the first member gets index 1.
    for (const Member& member : state.members)
      ranking.push_back({member, static_cast<int32_t>(ranking.size()) + 1});
    window->grid.Show(ranking);
    window->topLeftLabel->SetText(
        LocalizationManager::GetContent("联盟宝箱奖励领取倍数为{0}倍", answer.rate));
    ShowChests();
  }
  // The request is null when there is none to match; then the chests are only drawn again.
  // Otherwise the rewards fly from the chest's row. The row is looked up after ShowChests, since
  // that replaces both chests and the list of rows.
  void AllianceBoxReceive(const GcAllianceBoxReceive&, const CgAllianceBoxReceive* request) {
    ShowChests();
    const IItemData* row = request ? window->chests->GetItemData(request->index) : nullptr;
    if (row) RewardUtils::PlayRewardAnimEffect(chests[request->index]->Rewards, row->Obj()->Position(), true);
  }

  // Builds all chests anew in the order of the table, then the content, the bar and the player's
  // own line. It changes nothing in TheAllianceData, so it may be called at any time after the
  // window exists.
  void ShowChests() {
    const auto& setting = *MetaAllianceSetting::Inst();
    const int32_t vitality = TheAllianceData().Vitality;
    chests.clear();
    size_t next = 0;  // the first that is not opened yet
    for (const auto& [reward, share] : setting.AllianceRewarditem) {
      auto chest = std::make_shared<BoxData>();
      chest->Place = static_cast<int32_t>(chests.size());
      chest->Share = share;
      chest->IsUnlocked = AllianceUtils::IsChestUnlocked(vitality, share);
      // The shift binds before the and. A Status of 5, binary 101, means that chests 0 and 2 are
      // opened.
      chest->IsOpened = TheAllianceData().Status & 1 << chest->Place;
      chest->Rewards = ViewOf(reward);
      // Multiplied here once, so that the content list and the reward animation show the same
      // counts.
      for (const RewardPtr& thing : chest->Rewards) thing->Count *= state.rate;
      chests.push_back(chest);
      // Counts only the unbroken run of opened chests from the start. With 0 and 2 opened, next
      // stops at 1, because at chest 2 the size is already 3.
      if (chest->IsOpened && next + 1 == chests.size()) next++;
    }
    window->chests->SetDataList(MakeDataList(chests));
    // A touched chest wins over the next one. When all are opened, next equals the size, and the
    // last chest is shown.
    if (!chests.empty()) ShowContent(*chests[std::min(chosen.value_or(next), chests.size() - 1)]);

    // With a maximum of 100, 250 points fill 250 / 1000, a quarter, which is where a chest with
    // share 25 stands. The lower bound of 1 keeps a maximum of 0 from dividing by zero.
    window->bar->SetValue(static_cast<float>(vitality) /
                          static_cast<float>(_vitalityNumv * std::max(setting.AllianceActiveMax, 1)));
    window->buttomNumberLabel->SetText(Activity(vitality));
    const auto& self = PlayerGameInfo::Instance().PlayerData()->playerInfo;
    window->buttomNameLabel->SetText(self ? self->name.value_or("") : "");
    window->headImg->SetSpriteName(self ? self->head.value_or("") : "");
  }
  void ShowContent(const BoxData& chest) {
    window->contentLabel->SetText(LocalizationManager::GetContent("uiAllianceChest", chest.Share));
    window->awardGridList.Show(chest.Rewards);
  }

  // Any chest shows its content when touched, also a locked one. Only one that is unlocked and not
  // opened is asked for. It isn't marked as opened here; ShowChests does that from Status once the
  // answer is in.
  void ClickBaoXiangBtn(BoxData& chest, Object&) {
    chosen = chest.Place;
    ShowContent(chest);
    if (!chest.IsUnlocked) return;
    if (chest.IsOpened) return NoticeUtils::Refuse("已领取该宝箱");
    NetManager::Instance().SendOrTell(CgAllianceBoxReceive{.index = chest.Place});
  }

  GcAllianceBox state;
  // Kept over redraws, so an answer doesn't move the player away from the chest he looks at.
  std::optional<size_t> chosen;  // by a touch
  // In table order, so chests[i]->Place is i.
  std::vector<std::shared_ptr<BoxData>> chests;
};

}  // namespace

std::unique_ptr<Processor> MakeAllianceTreasureChestProcessor() {
  return std::make_unique<UIProcessor<AllianceTreasureChestPanel>>();
}

}  // namespace HotFix_Project
