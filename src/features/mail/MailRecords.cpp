/*
 * Turns the letters that the server sends into what the screens show. ReadMail copies the plain
 * fields, looks up the subject by subtype for layout, title and preview, and then leaves the rest
 * to ReadLetter or ReadReport, depending on the box. These throw when a letter can't be read;
 * ReadMail logs that and returns null, and MailGameData skips the letter. The other functions make
 * rewards, times and texts for this and for the screens.
 */
#include "features/mail/MailRecords.h"

#include <algorithm>

#include "Code/Framework/log/Debug.h"
#include "Code/Framework/texts/Localization.h"
#include "Code/Framework/texts/TimeUtils.h"
#include "config/TextTables.h"
#include "schema/RecordJson.h"
#include "schema/client.h"
#include "schema/records.h"

namespace HotFix_Project {

using Game::Protocols::MMailData, Game::Protocols::MRewardData;
using enum MailSubMetaTypeEnum;

namespace {

// What letters are about.
struct MailSubject {
  MailSubMetaTypeEnum subType;
  MailTypeEnum layout;
  const char *title, *text;
};
// A subtype without a row here gets no title, preview or layout from this table. A new kind of
// report needs one, because ReadReport goes by the layout.
constexpr MailSubject subjects[] = {
    {WELCOME, MailTypeEnum::Text, "keyEmail172", "keyEmail173"},
    {CITY_DESTRYED, MailTypeEnum::Text, "emailCity005", "emailCity006"},
    {UNDER_ATTACK, MailTypeEnum::Text, "keyEmail106", "keyEmail107"},
    {ALLIANCE_INVITE, MailTypeEnum::Alliance, "keyEmail004", "keyEmail1133"},
    {ALLIANCE_EXIT, MailTypeEnum::Text, "keyEmail005", "keyEmail010"},
    {ALLIANCE_REFUSE, MailTypeEnum::Alliance, "keyEmail006", "keyEmail011"},
    {ALLIANCE_NEW_LEADER, MailTypeEnum::Alliance, "keyEmail166", "keyEmail167"},
    {ALLIANCE_DISBAND, MailTypeEnum::Alliance, "keyEmail174", "keyEmail175"},
    {ALLIANCE_CANCLE_LEADER, MailTypeEnum::Alliance, "allianceOwnerRemove1001", "allianceOwnerRemove1002"},
    {ALLIANCE_BECOME_LEADER, MailTypeEnum::Alliance, "allianceOwnerRemove1003", "allianceOwnerRemove1004"},
    {BATTLE_SUCCESS, MailTypeEnum::Battle, "emailBattle022", "emailBattle012"},
    {BATTLE_FAILURE, MailTypeEnum::Battle, "emailBattle024", "emailBattle012"},
    {PLAYER_RECONED, MailTypeEnum::Scouted, "emailBattle011", "emailBattle012"},
};
// The pointer leads into the constant table, so it stays valid; null means that there is no such
// row.
const MailSubject* SubjectOf(MailSubMetaTypeEnum subType) {
  auto found = std::ranges::find(subjects, subType, &MailSubject::subType);
  return found == std::end(subjects) ? nullptr : found;
}

std::string Text(std::string_view key) { return key.empty() ? "" : LocalizationManager::GetContent(key); }

// What a letter's body tells as JSON; an empty one tells nothing. Throws when it is no JSON.
template <class Object>
auto BodyOf(const MMailData& data) {
  // The object's body may be null, as with an empty string here, so callers test it before use.
  const std::string body = data.body.value_or("");
  Object object;
  if (!body.empty()) Schema::FromJson(Engine::Json::Parse(body), &object, Object::schema);
  return std::move(object.body);
}

// Who writes, and about what, is in the tables. The server may add words of its own.
void ReadLetter(const MMailData& data, MailBaseViewModel& mail) {
  const MetaMail* meta = MetaMail::Get(data.metaId.value_or(0));
  // Without its row in the table a letter has no sender or title, so it is given up: ReadMail
  // catches this.
  if (!meta) throw std::runtime_error(Engine::Format("拿不到ID为{0}的mail表数据", {data.metaId.value_or(0)}));
  mail.Sender = Text(meta->sender);
  // Three sources in order: the table, the server's own words, and last the subject's text. The
  // first that isn't empty wins.
  mail.Content = Text(meta->content);
  if (mail.Content.empty()) mail.Content = data.content.value_or("");
  if (mail.Content.empty()) mail.Content = MailUtils::GetMailPreviewTextBySubType(mail.SubType);
  if (data.attachments) mail.RewardList = MailUtils::GenerateRewards(data.attachments->datas);
  bool isFromAlliance = mail.MainMalType == MailMainMetaTypeEnum::ALLIANCE;
  // An alliance letter keeps its subject's title if it has one; a system letter always takes the
  // table's. So ALLIANCE_EXIT keeps keyEmail005, while WELCOME loses keyEmail172.
  if (mail.previewTitle.empty() || !isFromAlliance) mail.previewTitle = Text(meta->title);
  // Replaces the subject's preview, which comes back only as the last of the three sources above.
  mail.PreviewText = mail.Content;
  if (isFromAlliance)
    if (auto body = BodyOf<Client::AllianceJsonObject>(data)) mail.Alliance = body->alliance;
  // The alliance layout needs an alliance to show as well as a subject that asks for it.
  // ALLIANCE_EXIT asks for Text and stays so even when the body names an alliance. This comes last
  // because it depends on the body.
  if (!mail.Alliance || mail.MailType != MailTypeEnum::Alliance) mail.MailType = MailTypeEnum::Text;
}

// Reports don't use the mail table: their title and preview remain those of the subject.
void ReadReport(const MMailData& data, MailBaseViewModel& mail) {
  mail.Sender = Text("email004");
  if (mail.MailType == MailTypeEnum::Scouted) {
    // With an empty body ReconInfo stays unset, and the letter is still kept.
    if (auto body = BodyOf<Client::ReconJsonObject>(data)) mail.ReconInfo = body->recon;
    return;
  }
  if (mail.MailType != MailTypeEnum::Battle) throw std::runtime_error("This is no battle");
  // The letter holds just the report's id, not the report.
  if (auto body = BodyOf<Client::BattleJsonIDObject>(data)) mail.BattleReportID = body->battleReport;
  // Who won follows from the subtype, so it is known without the report.
  mail.BattleSucess = mail.SubType == BATTLE_SUCCESS;
}

}  // namespace

std::string MailBaseViewModel::MailTime() const { return MailUtils::GetMailTime(mailTime); }

// Fields that the server left out become 0, false or an empty text.
MailPtr MailUtils::ReadMail(const MMailData& data) {
  auto mail = std::make_shared<MailBaseViewModel>();
  mail->Id = data.id.value_or("");
  mail->MainMalType = static_cast<MailMainMetaTypeEnum>(data.type.value_or(0));
  mail->SubType = static_cast<MailSubMetaTypeEnum>(data.subType.value_or(0));
  mail->MailStatus = data.read.value_or(false) ? MailBaseViewModel::MailStatusTypeEnum::MAIL_OPENED
                                               : MailBaseViewModel::MailStatusTypeEnum::MAIL_NEW;
  mail->IsLock = data.locked.value_or(false);
  mail->mailTime = data.createTime.value_or(0);
  mail->ValidTime = data.expireTime.value_or(0);
  mail->canReward = data.received.value_or(false);
  // Comes before the switch, since both readers rely on the layout set here.
  if (const MailSubject* subject = SubjectOf(mail->SubType)) {
    mail->MailType = subject->layout;
    mail->previewTitle = Text(subject->title);
    mail->PreviewText = Text(subject->text);
  }
  // One bad letter costs just itself: the caller's loop goes on with the next.
  try {
    switch (mail->MainMalType) {
      case MailMainMetaTypeEnum::SYSTEM:
      case MailMainMetaTypeEnum::ALLIANCE:
        ReadLetter(data, *mail);
        return mail;
      case MailMainMetaTypeEnum::FIGHT:
        ReadReport(data, *mail);
        return mail;
    }
  } catch (const std::exception& trouble) {
    Debug::LogError("The letter {0} can't be read: {1}", mail->Id, trouble.what());
  }
  // Also reached, without a log entry, by a type that is none of the three boxes.
  return nullptr;
}

RewardPtr MailUtils::GenerateRewardByType(int32_t type, int32_t count, int32_t metaId) {
  auto kind = static_cast<RewardTypeEnum>(type);
  // A kind outside this range gives null, which both lists below leave out. They can therefore be
  // shorter than what was sent.
  bool isKnown = kind >= RewardTypeEnum::REWARD_HERO && kind <= RewardTypeEnum::REWARD_SOLDIER;
  return isKnown ? RewardUtils::GetReward(metaId, count, kind) : nullptr;
}

RewardList MailUtils::GenerateRewards(const std::vector<std::shared_ptr<MRewardData>>& datas) {
  RewardList rewards;
  for (const auto& data : datas)
    if (RewardPtr reward =
            GenerateRewardByType(data->type.value_or(0), data->amount.value_or(0), data->code.value_or(0)))
      rewards.push_back(reward);
  return rewards;
}

RewardList MailUtils::GenerateRewards(const std::vector<std::shared_ptr<Client::BattleDropItems>>& datas) {
  RewardList rewards;
  // A null entry is left out like an unknown kind.
  for (const auto& data : datas)
    if (RewardPtr reward = data ? GenerateRewardByType(data->type, data->count, data->itemId) : nullptr)
      rewards.push_back(reward);
  return rewards;
}

std::string MailUtils::GetMailTime(int64_t time) {
  return TimeUtils::GetDateTime(time).Format("yyyy-MM-dd HH:mm:ss");
}

std::string MailUtils::GetMailPreviewTitleBySubType(MailSubMetaTypeEnum subType) {
  const MailSubject* subject = SubjectOf(subType);
  return subject ? Text(subject->title) : "";
}
std::string MailUtils::GetMailPreviewTextBySubType(MailSubMetaTypeEnum subType) {
  const MailSubject* subject = SubjectOf(subType);
  return subject ? Text(subject->text) : "";
}

const char* MailUtils::GetMailCategaryTypeEnumKey(MailMainMetaTypeEnum type) {
  constexpr const char* names[] = {"", "email008", "email003", "email004"};
  // A number without a box gives the empty key: 3 gives email004 but 7 gives the first entry. A
  // negative one turns into a huge size_t and ends there too.
  return names[static_cast<size_t>(type) < std::size(names) ? static_cast<size_t>(type) : 0];
}

}  // namespace HotFix_Project
