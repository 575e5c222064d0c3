// The player's mails. Still to be written.
#pragma once

namespace HotFix_Project {

class MailGameData {};

}  // namespace HotFix_Project
