// The alliance's screens. A player without an alliance finds or founds one; a member sees it in the main
// screen, whose tabs are screens of their own.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

// All screens of these close when the membership ends.
class AllianceModule : public Module {};

class AddAllianceModule : public AllianceModule {  // to find one and to look at others
  ProcessorList ListProcessors() override;
};
class AllianceMainModule : public AllianceModule {  // the frame with its tabs
  ProcessorList ListProcessors() override;
};
class AllianceInfoModule : public AllianceModule {
  ProcessorList ListProcessors() override;
};
class AllianceMemberModule : public AllianceModule {
  ProcessorList ListProcessors() override;
};
class AllianceSettingModule : public AllianceModule {  // what it is called and how it looks
  ProcessorList ListProcessors() override;
};
class AllianceSaleModule : public AllianceModule {  // auctions of cities
  ProcessorList ListProcessors() override;
};
class AllianceAwardModule : public AllianceModule {  // what the alliance has won together
  ProcessorList ListProcessors() override;
};
class AllianceCommonModule : public AllianceModule {  // questions before something is done for good
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
