// What the mail's screens, a file each, have in common.
#pragma once

#include "Code/Framework/core/GameFrame.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "Code/Framework/core/NetManager.h"
#include "Code/Framework/core/Processor.h"
#include "Code/Framework/texts/Localization.h"
#include "features/mail/MailGameData.h"
#include "model/GameData.h"
#include "ui/dialogs/NoticeGameData.h"
#include "ui/panel/BaseUIProcessor.h"
#include "ui/panel/WindowOf.h"

namespace HotFix_Project {

std::unique_ptr<Processor> MakeMailCategaryProcessor();
std::unique_ptr<Processor> MakeMailCategaryDetailProcessor();

// MailData is used without a check, so it has to exist before a mail screen calls this.
inline MailGameData& Mails() { return *GameData::Instance().MailData; }
// The main screen answers this event by counting the unread letters anew. Without it the number on
// its mail button would stay until that screen is next filled.
inline void TellMailsChanged() { GameFrame::DispatchEvent(ME_MainUI_UpdateCount{}); }
inline void Order(const IMessage& request) { NetManager::Instance().SendOrTell(request); }

}  // namespace HotFix_Project
