// The player's letters, a list for each box, newest first. Whatever changes them raises ME_MainUI_UpdateCount
// afterwards.
#pragma once

#include <array>
#include <unordered_map>

#include "features/mail/MailRecords.h"

namespace HotFix_Project {

class MailGameData {
 public:
  using Mails = std::vector<MailPtr>;
  using Sent = std::vector<std::shared_ptr<Game::Protocols::MMailData>>;

  // All that the player has. A screen that shows one of them has it as it is now.
  void UpdateMails(const Sent& all);
  void DealMails(const Sent& mails);  // adds those that are new
  // What is left of a box after all others were deleted.
  void DeleteSpecificAllMails(const Sent& rest, MailMainMetaTypeEnum type);
  void ReadSpecificAllMails(MailMainMetaTypeEnum type);  // and took what was in them
  bool DeleteMail(const std::string& id);

  MailPtr Find(const std::string& id) const;  // or none
  const Mails& GetMailListFromCategary(MailMainMetaTypeEnum type) const { return lists[Place(type)]; }
  int32_t GetSpecificCategaryUnReadMailsCount(MailMainMetaTypeEnum type) const;
  int32_t GetAllUnReadMailsCount() const;

  void Dispose() { *this = {}; }

 private:
  static size_t Place(MailMainMetaTypeEnum type) {
    auto place = static_cast<size_t>(type);
    return place < std::tuple_size_v<decltype(lists)> ? place : 0;
  }

  using Known = std::unordered_map<std::string, MailPtr>;
  void Add(const Sent& mails, const Known& before);
  void Insert(MailPtr mail);

  std::array<Mails, 4> lists;  // by the box's number; the first one stays empty
  Known known;
};

}  // namespace HotFix_Project
