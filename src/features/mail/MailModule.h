// Letters: the boxes (panel 31), the letters of one box (32, opened with a MailMainMetaTypeEnum), and a
// letter (33, opened with a MailPtr). MailGameData.h has the letters themselves.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class MailModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
