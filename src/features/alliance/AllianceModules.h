// The alliance's screens. A player without an alliance finds or founds one; a member sees it in the main
// screen, whose tabs are screens of their own.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class AddAllianceModule : public Module {  // to find one and to look at others
  ProcessorList ListProcessors() override;
};
class AllianceMainModule : public Module {  // the frame with its tabs
  ProcessorList ListProcessors() override;
};
class AllianceInfoModule : public Module {
  ProcessorList ListProcessors() override;
};
class AllianceMemberModule : public Module {
  ProcessorList ListProcessors() override;
};
class AllianceSettingModule : public Module {  // what it is called and how it looks
  ProcessorList ListProcessors() override;
};
class AllianceSaleModule : public Module {  // auctions of cities
  ProcessorList ListProcessors() override;
};
class AllianceAwardModule : public Module {  // what the alliance has won together
  ProcessorList ListProcessors() override;
};
class AllianceCommonModule : public Module {  // questions before something is done for good
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
