// Questions of an alliance. A yes goes to the game server, whose answer closes the question; a refusal leaves
// it open, for another try.
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/texts/Localization.h"
#include "engine/kit/SpriteWidget.h"
#include "features/alliance/AllianceGameData.h"
#include "features/alliance/AllianceModules.h"
#include "features/alliance/PanelID.h"
#include "schema/messages/alliance.h"
#include "schema/records.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"
#include "ui/widgets/UITextImageComponent.h"

namespace HotFix_Project {

using namespace Engine;
using namespace Game::Protocols;

namespace {

// Builds every question panel here from one template and a constant that holds its pictures, texts
// and requests. The functions in it capture nothing, so they find the person concerned in
// TheAllianceData(), which the asking screen must fill before it opens the panel. The text is made
// when the panel is updated, the request only at the click. Send passes it on, and the message
// given as Answer closes the panel.
struct Question {
  const char* sprite;  // what it is about
  std::string (*text)();
  IMessage (*yes)();           // none: there is nobody that it could be about
  IMessage (*no)() = nullptr;  // none: a no only closes
  const char *yesKey = "public001", *noKey = "heroText002";
  const char* yesButton = "button";
};

struct QuestionParts {
  Ref<Object> closeBtn;
  Ref<SpriteWidget> matter;
  Ref<UITextImageComponent> canelBtn, isOKBtn;
  Ref<Label> messageLabel;
};

// Its answer closes it, whoever has asked for that.
template <int32_t panelId, const Question& question, class Answer>
class QuestionPanel : public UIPanel<panelId, WindowOf<QuestionParts>> {
  void InitLanguage() override {
    this->window->matter->SetSpriteName(question.sprite);
    this->window->isOKBtn->image->SetSpriteName(question.yesButton);
    this->window->isOKBtn->label->SetText(LocalizationManager::GetContent(question.yesKey));
    this->window->canelBtn->label->SetText(LocalizationManager::GetContent(question.noKey));
  }
  void AddEvent() override {
    this->OnClick(this->window->isOKBtn, [this] { Send(question.yes); });
    // Where a no has a request of its own, it waits for the server like a yes. The close button
    // beside it never sends.
    this->OnClick(this->window->canelBtn, [this, no = question.no] { no ? Send(no) : this->HidePanel(); });
    this->OnClick(this->window->closeBtn, &QuestionPanel::HidePanel);
    // The word template is needed since the base depends on the parameters; without it the < would
    // be read as a comparison.
    this->template OnMessage<Answer>(&QuestionPanel::HidePanel);
  }
  void UpdatePanelData() override { this->window->messageLabel->SetText(question.text()); }

  // A null request means that the person is gone from the shared data: nothing is sent, and the
  // panel stays open.
  static void Send(IMessage (*answer)()) {
    if (const IMessage request = answer()) NetManager::Instance().SendOrTell(request);
  }
};

// Takes the place of the usual button picture where a yes leaves, turns down or expels.
constexpr const char* danger = "buttonDanger";

constexpr Question leave{.sprite = "back",
                         .text = [] { return LocalizationManager::GetContent("确定要退出联盟？"); },
                         .yes = [] { return IMessage(CgAllianceExit{}); },
                         .yesButton = danger};

// Both buttons send here, true for yes and false for no, so closing is the one way to change
// nothing. The values go by position: a new field in the middle of Question would shift them.
constexpr Question acceptEverybody{"key",
                                   [] { return LocalizationManager::GetContent("lianmengText032"); },
                                   [] { return IMessage(CgAllianceSetAutoAgree{.isAgree = true}); },
                                   [] { return IMessage(CgAllianceSetAutoAgree{.isAgree = false}); },
                                   "lianmengText033",
                                   "heroText010"};

// Who asks to join

template <bool isAgree>
IMessage Decide() {
  // Yes to approving and yes to refusing are the same message and differ in isAgree alone.
  const auto& request = TheAllianceData().AllianceRequestData;
  if (!request) return nullptr;
  return CgAllianceApplyCheck{.roleId = request->roleId.value_or(0), .isAgree = isAgree};
}
// Without a request the sentence still appears, with an empty name, and a yes then sends nothing.
std::string AboutApplicant(const char* key) {
  const auto& request = TheAllianceData().AllianceRequestData;
  return LocalizationManager::GetContent(key, request ? request->name.value_or("") : "");
}
constexpr Question approve{"alliance", [] { return AboutApplicant("是否同意{0}加入联盟"); }, &Decide<true>};
constexpr Question refuse{.sprite = "avatar",
                          .text = [] { return AboutApplicant("是否拒绝{0}加入联盟"); },
                          .yes = &Decide<false>,
                          .yesButton = danger};

// The member whom the player has chosen

constexpr Question expel{.sprite = "march",
                         .text =
                             [] {
                               const auto& member = TheAllianceData().SelectMemberData.Data;
                               return LocalizationManager::GetContent(
                                   "是否将{0}踢出本联盟", member ? member->name.value_or("") : "");
                             },
                         .yes =
                             [] {
                               const auto& member = TheAllianceData().SelectMemberData.Data;
                               // The cast gives both branches one type, as nullptr alone wouldn't
                               // settle what the lambda returns.
                               return member ? IMessage(CgAllianceKick{.roleId = member->roleId.value_or(0)})
                                             : nullptr;
                             },
                         .yesButton = danger};

// Seat 2 becomes 3 on the way up and 1 on the way down. It tests neither the member nor the
// limits: its callers check for null, and the member's card checks the range before it opens the
// question.
int32_t NextRank() {
  const MemberData& chosen = TheAllianceData().SelectMemberData;
  return chosen.Data->seat.value_or(0) + (chosen.UpRank ? 1 : -1);
}
constexpr Question changeRank{
    "rank",
    [] {
      const auto& member = TheAllianceData().SelectMemberData.Data;
      if (!member) return std::string();
      // Text and request both take the new rank from NextRank, so what is asked is what is sent,
      // as long as the chosen record doesn't change in between.
      const auto& titles = TheAllianceData().RankName;
      return LocalizationManager::GetContent("是否将{0}的权利等级由{1}调整为{2}", member->name.value_or(""),
                                             titles.Get(member->seat.value_or(0)), titles.Get(NextRank()));
    },
    [] {
      const auto& member = TheAllianceData().SelectMemberData.Data;
      // An empty IMessage and not nullptr, because both returns of the lambda must have the same
      // type.
      if (!member) return IMessage();
      return IMessage(CgAllianceSetMemberRank{.roleId = member->roleId.value_or(0), .rank = NextRank()});
    }};

using Questions =
    UIProcessor<QuestionPanel<PanelID::AllianceNoticeExitPanel, leave, GcAllianceExit>,
                QuestionPanel<PanelID::AllianceAllAddPanel, acceptEverybody, GcAllianceSetAutoAgree>,
                QuestionPanel<PanelID::AllianceRequestAgreePanel, approve, GcAllianceApplyCheck>,
                QuestionPanel<PanelID::AllianceRequestRefusePanel, refuse, GcAllianceApplyCheck>,
                QuestionPanel<PanelID::AlliancePlayLeaguePanel, expel, GcAllianceKick>,
                QuestionPanel<PanelID::AllianceRankPopPanel, changeRank, GcAllianceSetMemberRank>>;

}  // namespace

ProcessorList AllianceCommonModule::ListProcessors() { return New<Questions>(); }

}  // namespace HotFix_Project
