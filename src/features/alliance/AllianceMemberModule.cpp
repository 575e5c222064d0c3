// The members of the player's alliance by their ranks, and those who ask to become one. Each group folds.
#include "Code/Framework/core/GameConfig.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "engine/base/Text.h"
#include "engine/kit/Label.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/AllianceScreens.h"
#include "features/alliance/AllianceUtils.h"
#include "features/alliance/PanelID.h"
#include "model/PlayerGameInfo.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/lists/RowOf.h"
#include "ui/lists/UIBaseListComponent.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/PanelUtils.h"
#include "ui/panel/WindowOf.h"
#include "ui/text/SetTexts.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;
using Rank = MetaAllianceItem::AllianceRank;

namespace {

// Sorts the alliance's people into one folding list for each rank, with a last one for requests to
// join. UpdatePanelData redraws the groups from what is kept and asks the server for both lists;
// the answers go through SetGroup into `groups`, and Unfold hands a group to its grid while it is
// open. Messages that tell of a changed member, request or rank name start that round again. A
// click on a row puts its record into TheAllianceData() before a further panel opens, as that
// panel reads it from there.
std::string LastSeen(const MAllianceMemberData& member) {
  int64_t offline = member.lastOfflineTime.value_or(0);
  // The later of the two times wins. Online 5000 and offline 3000 means he is here; equal times
  // count as offline, and a missing one as 0.
  if (member.lastOnlineTime.value_or(0) > offline) return LocalizationManager::GetContent("在线");
  if (!offline) return "";  // the server doesn't tell
  // Both times are in milliseconds: server time 65000 and offline 5000 give 60000, which is a
  // minute ago.
  return TimeUtils::GetMillisecondToAgoStr(TheGameConfig().ServerTime() - offline);
}

struct MemberRowParts {
  Ref<SpriteWidget> playerHead;
  Ref<Label> playerNameLabel, lastTimeLabel, powerLabel, blockNumLabel;
};
// Each part is set even if its field is missing, so nothing of a person shown before stays in the
// row.
class PlayerItemData : public RowOf<MemberRowParts, MAllianceMemberData> {
  void Show(MAllianceMemberData& member) override {
    playerHead->SetSpriteName(member.head.value_or(""));
    playerNameLabel->SetText(member.name.value_or(""));
    lastTimeLabel->SetText(LastSeen(member));
    powerLabel->SetText(ToText(member.power.value_or(0)));
    blockNumLabel->SetText(ToText(member.landSize.value_or(0)));
  }
};

struct RequestRowParts {
  Ref<SpriteWidget> playerHead;
  Ref<Label> playerNameLabel, powerLabel, blockNumLabel;
  Ref<Object> okBtn, canelBtn;
};
class PlayerRequestItemData : public RowOf<RequestRowParts, MAllianceRequestData> {
  // The base goes first, as the loop already needs the row's buttons. The handlers hold the row
  // and not a record: they look up the request at the click, so they stay right when the row gets
  // another one.
  void InitShow(Object* object) override {
    RowOf::InitShow(object);
    for (auto [button, question] : {std::pair{okBtn, PanelID::AllianceRequestAgreePanel},
                                    {canelBtn, PanelID::AllianceRequestRefusePanel}})
      TouchEvents::Of(*button).Click.Set([this, question](Object&) { Decide(question); });
  }
  void Show(MAllianceRequestData& request) override {
    playerHead->SetSpriteName(request.head.value_or(""));
    playerNameLabel->SetText(request.name.value_or(""));
    powerLabel->SetText(ToText(request.power.value_or(0)));
    blockNumLabel->SetText(ToText(request.landSize.value_or(0)));
  }
  // Does nothing for a row without a record, or without the right to judge requests. The request
  // is stored before the question opens, because the question takes the name and the role id from
  // there.
  void Decide(int32_t question) {
    if (!ItemRecord() || !TheAllianceData().Allows(UnionClassAuthority::AuditToJoin)) return;
    TheAllianceData().AllianceRequestData = Schema::New(*ItemRecord());
    PanelUtils::OpenPanel(question);
  }
};

// The vectors run side by side: index 0 is rank 1, and the last index is the group of requests. A
// button, its fold mark, its heading and its grid belong together by that index alone.
struct AllianceMemberParts {
  Ref<SpriteWidget> leaderImg;
  Ref<Label> leaderName, leaderBlock, leaderPower, leaderOnLine;
  Ref<UITextImageComponent> authorityBtn, inviteBtn;
  // One for each group: the ranks from the lowest to the leader, then the requests.
  std::vector<Ref<Object>> dropBtnArr, playerObj;
  std::vector<Ref<SpriteWidget>> rankImgArr, folds;
  std::vector<Ref<Label>> allianceRankName, rankCount;
  std::vector<Ref<UIGridListComponent>> playerReuseGrid;
};

class AllianceMemberPanel : public UIPanel<PanelID::AllianceMemberPanel, WindowOf<AllianceMemberParts>> {
  // Both the index of the last group and the number of groups before it that hold ranks. A rank's
  // index is its number less one.
  static constexpr size_t requests = static_cast<size_t>(Rank::Request) - 1;

  void InitLanguage() override {
    auto members = std::make_shared<ItemDataFactory<PlayerItemData>>();
    // All grids get the rows for members, and the last one is then given its own. The members'
    // factory is shared among the rest.
    for (const auto& grid : window->playerReuseGrid) grid->ItemFactory = members;
    window->playerReuseGrid[requests]->ItemFactory =
        std::make_shared<ItemDataFactory<PlayerRequestItemData>>();
    for (size_t i = 0; i < window->rankImgArr.size(); i++)
      window->rankImgArr[i]->SetSpriteName(AllianceUtils::GetRankSpriteByType(static_cast<int32_t>(i) + 1));
    SetTexts({{window->authorityBtn->label, "权限说明"}, {window->inviteBtn->label, "邀请玩家"}});
    // This heading is fixed. Those of the ranks come from the server with the list of members.
    window->allianceRankName[requests]->SetText(LocalizationManager::GetContent("申请审批"));
  }
  void AddEvent() override {
    OnClick(window->authorityBtn, [this] { OpenOtherPanel(PanelID::AllianceAuthorityPanel); });
    OnClick(window->inviteBtn, [this] {
      if (TheAllianceData().Allows(UnionClassAuthority::InvitationToJoin))
        OpenOtherPanel(PanelID::AllianceInvitePanel);
    });
    // Whether a group is open is read from its object at the click; no other flag has to be kept
    // in step.
    for (size_t i = 0; i < window->dropBtnArr.size(); i++)
      OnClick(window->dropBtnArr[i], [this, i] { Unfold(i, !window->playerObj[i]->IsActive()); });
    for (const auto& grid : window->playerReuseGrid) {
      OnEvent(grid, &UIGridListComponent::OnItemEventAction, &AllianceMemberPanel::MarkAlone);
      OnRow(grid, &AllianceMemberPanel::ChooseMember);
    }
    OnMessage(&AllianceMemberPanel::AllianceGetMemberList);
    OnMessage(&AllianceMemberPanel::AllianceGetRequesList);
    // From here on the messages carry nothing that is used directly. They say that the lists are
    // out of date, and UpdatePanelData asks for both again.
    OnMessage<GcAllianceApplyCheck>(&AllianceMemberPanel::UpdatePanelData);
    OnMessage<GcAllianceUpdateRankName>(&AllianceMemberPanel::UpdatePanelData);
    OnMessage<GcAllianceSetMemberRank>(&AllianceMemberPanel::UpdatePanelData);
    OnMessage<GcAllianceKick>(&AllianceMemberPanel::UpdatePanelData);
    OnMessage<GcAlliancePvp>(&AllianceMemberPanel::UpdatePanelData);
  }
  void UpdatePanelData() override {
    // Draws what is already kept, so the panel has its state before the answers arrive.
    for (size_t i = 0; i < groups.size(); i++) Fold(i);
    Ask(CgAllianceGetMemberList{});
    Ask(CgAllianceGetRequestList{});
  }

  void AllianceGetMemberList(const GcAllianceGetMemberList& answer) {
    // An empty answer leaves the groups, the rank names and the leader as they were.
    if (answer.members.empty()) return;
    std::vector<std::shared_ptr<MAllianceMemberData>> ranks[requests];
    for (const auto& member : answer.members) {
      int32_t seat = member->seat.value_or(0);
      // Guards the index below: seat 3 goes to ranks[2], while a missing seat counts as 0 and is
      // left out, as is one above the leader's.
      if (seat < 1 || seat > static_cast<int32_t>(Rank::Leader)) continue;
      ranks[seat - 1].push_back(member);
      if (seat == static_cast<int32_t>(Rank::Leader)) TheAllianceData().LeaderInfo = member;
    }
    // Kept for the question about a new rank, which names the old and the new one by these.
    TheAllianceData().RankName = answer.rankNames;
    for (size_t i = 0; i < requests; i++) {
      window->allianceRankName[i]->SetText(answer.rankNames.Get(static_cast<int32_t>(i) + 1));
      SetGroup(i, ranks[i]);
    }
    // The requests have an answer of their own. Here their group only settles again as open or
    // closed, with the data it has.
    Fold(requests);
    SetLeader();
  }
  // No body means no requests: the group is emptied and its count becomes 0, unlike an empty list
  // of members, which is ignored.
  void AllianceGetRequesList(const GcAllianceGetRequestList* answer) {
    SetGroup(requests, answer ? answer->requests : GcAllianceGetRequestList().requests);
  }

  void SetLeader() {
    const auto& leader = TheAllianceData().LeaderInfo;
    // If no answer has named a leader yet, his fields stay untouched. If a later one names none,
    // the former leader stays.
    if (!leader) return;
    window->leaderImg->SetSpriteName(leader->head.value_or(""));
    window->leaderName->SetText(leader->name.value_or(""));
    window->leaderBlock->SetText(ToText(leader->landSize.value_or(0)));
    window->leaderPower->SetText(ToText(leader->power.value_or(0)));
    window->leaderOnLine->SetText(LastSeen(*leader));
  }

  // Whoever is marked stays so in his new place. Nobody else takes over the mark of one who has gone.
  template <class Person>
  void SetGroup(size_t group, const std::vector<std::shared_ptr<Person>>& people) {
    UIGridListComponent& grid = *window->playerReuseGrid[group];
    // Read before the grid gets new data, since the mark is a place in the old list. The person is
    // then looked for by role id: marked at 0 and now at 2, he gets index 2.
    const Datum marked = grid.SelectData();
    const auto place = std::ranges::find_if(people, [before = marked.As<Person>()](const auto& person) {
      return before && person->roleId == before->roleId;
    });
    window->rankCount[group]->SetText(ToText(people.size()));
    // Stored before Fold, which passes this very entry to the grid. The mark is set after it, on
    // the new rows.
    groups[group] = MakeDataList(people);
    Fold(group);
    grid.SetSelectIndex(place == people.end() ? UIGridListComponent::NONE_SELECT_ITEM
                                              : static_cast<int32_t>(place - people.begin()));
  }
  // Keeps a group open only if GoesOn() holds and it was open before; otherwise it closes. In both
  // cases the grid gets its data anew.
  void Fold(size_t group) { Unfold(group, GoesOn() && window->playerObj[group]->IsActive()); }
  // The object, the arrow and the grid change together here, so they can't disagree. A closed
  // group's grid has no data, but `groups` keeps it, and opening needs no new question to the
  // server.
  void Unfold(size_t group, bool isOpen) {
    window->playerObj[group]->SetActive(isOpen);
    window->folds[group]->SetFlip(isOpen ? PictureWidget::Flip::Vertically : PictureWidget::Flip::Nothing);
    window->playerReuseGrid[group]->SetDataList(isOpen ? groups[group] : nullptr);
  }

  // Each group is a list of its own, with a mark of its own.
  void MarkAlone(IItemData& row, int32_t event, const std::any&) {
    if (event != ItemDataConst::ITEM_EVENT_CLICK) return;
    // The clicked row's own grid is left out, or its fresh mark would be taken away as well.
    for (const auto& grid : window->playerReuseGrid)
      if (grid.Get() != row.ItemHost()) grid->SetSelectIndex(UIGridListComponent::NONE_SELECT_ITEM);
  }
  void ChooseMember(MAllianceMemberData& member, Object&) {
    // The player's own row opens nothing, as he can't raise, expel or challenge himself.
    if (member.roleId == PlayerGameInfo::Instance().PlayerData()->id) return;
    // Replaces the whole choice and not just the person, so the direction of an earlier change of
    // rank doesn't linger.
    TheAllianceData().SelectMemberData = {Schema::New(member)};
    OpenOtherPanel(PanelID::AllianceMemberInfoPanel);
  }

  // What each group shows when open, by the same index as the window's vectors, with the requests
  // last.
  std::array<ItemDataList, requests + 1> groups;
};

}  // namespace

// The card of a member, the table of rights and the invitation are opened from this panel, and
// their processors come with it.
ProcessorList AllianceMemberModule::ListProcessors() {
  return New(std::unique_ptr<Processor>(std::make_unique<UIProcessor<AllianceMemberPanel>>()),
             MakeAllianceMemberInfoProcessor(), MakeAllianceAuthorityProcessor(),
             MakeAllianceInviteProcessor());
}

}  // namespace HotFix_Project
