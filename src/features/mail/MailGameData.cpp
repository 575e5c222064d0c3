/*
 * Keeps the player's letters in two ways that must agree: in a sorted list for each box, and by id
 * in known. Both hold the same MailPtr. What the server sends passes through Add, which skips null
 * entries, known ids and unreadable letters, and then through Insert, which puts a letter into
 * both. Deleting takes it out of both.
 */
#include "features/mail/MailGameData.h"

#include <algorithm>

#include "schema/records.h"

namespace HotFix_Project {

void MailGameData::UpdateMails(const Sent& all) {
  const Known before = std::exchange(known, {});
  for (Mails& list : lists) list.clear();
  Add(all, before);
}

void MailGameData::DealMails(const Sent& mails) { Add(mails, {}); }

void MailGameData::Add(const Sent& mails, const Known& before) {
  for (const auto& sent : mails) {
    if (!sent || known.contains(sent->id.value_or(""))) continue;
    MailPtr mail = MailUtils::ReadMail(*sent);
    if (!mail) continue;
    // A letter held before keeps its object and gets the new contents, so screens that hold its
    // MailPtr see them.
    if (auto held = before.find(mail->Id); held != before.end()) {
      *held->second = std::move(*mail);
      mail = held->second;
    }
    Insert(std::move(mail));
  }
}

void MailGameData::Insert(MailPtr mail) {
  if (!known.emplace(mail->Id, mail).second) return;
  Mails& list = lists[Place(mail->MainMalType)];
  // Keeps newest first. With times 30, 20 and 10, a new 20 goes behind the old one.
  list.insert(std::ranges::upper_bound(list, mail->mailTime, std::greater(), &MailBaseViewModel::mailTime),
              mail);
}

void MailGameData::DeleteSpecificAllMails(const Sent& rest, MailMainMetaTypeEnum type) {
  std::unordered_map<std::string, bool> stays;
  for (const auto& sent : rest)
    if (sent) stays[sent->id.value_or("")] = true;
  std::erase_if(lists[Place(type)], [&](const MailPtr& mail) {
    if (stays.contains(mail->Id)) return false;
    known.erase(mail->Id);
    return true;
  });
  // Letters that stayed are skipped as known; the others are added.
  DealMails(rest);
}

void MailGameData::ReadSpecificAllMails(MailMainMetaTypeEnum type) {
  for (const MailPtr& mail : lists[Place(type)])
    mail->MailStatus = MailBaseViewModel::MailStatusTypeEnum::MAIL_RECEIVED_REWARD;
}

bool MailGameData::DeleteMail(const std::string& id) {
  auto found = known.find(id);
  if (found == known.end()) return false;
  // Before known.erase, which would invalidate found.
  std::erase(lists[Place(found->second->MainMalType)], found->second);
  known.erase(found);
  return true;
}

MailPtr MailGameData::Find(const std::string& id) const {
  auto found = known.find(id);
  return found == known.end() ? nullptr : found->second;
}

int32_t MailGameData::GetSpecificCategaryUnReadMailsCount(MailMainMetaTypeEnum type) const {
  return static_cast<int32_t>(std::ranges::count_if(lists[Place(type)], &MailBaseViewModel::IsNew));
}
int32_t MailGameData::GetAllUnReadMailsCount() const {
  using enum MailMainMetaTypeEnum;
  int32_t count = 0;
  for (MailMainMetaTypeEnum type : {SYSTEM, ALLIANCE, FIGHT})
    count += GetSpecificCategaryUnReadMailsCount(type);
  return count;
}

}  // namespace HotFix_Project
