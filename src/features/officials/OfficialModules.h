// The officials' hall with the work of each post, and the army list. The hall is loaded while the map opens.
#pragma once

#include <memory>

#include "Code/Framework/core/Module.h"
#include "Code/Framework/core/ModuleEvents.h"
#include "features/officials/OfficialGameData.h"

namespace HotFix_Project {

// What a post's screen is opened with, and the hall, when it shall begin with a post.
struct OfficialPanelOpenData {
  CommonOfficial::OfficialFunctionType OfficialTypeID{};
  OpenState state = OpenState::LeftTogglesOpen;
};

class OfficaleListModule : public Module {
  ProcessorList ListProcessors() override;
};

// Its parts, each in a file of its own
std::unique_ptr<Processor> MakeAppointmentProcessor();
std::unique_ptr<Processor> MakeSoldierPostsProcessor();
std::unique_ptr<Processor> MakeLevyProcessor();
std::unique_ptr<Processor> MakeRecruitProcessor();
std::unique_ptr<Processor> MakeArmyListProcessor();
std::unique_ptr<Processor> MakeOfficialInfoProcessor();
std::unique_ptr<Processor> MakeTechProcessor();

// For every game that has a map.
class OfficaleRoomModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
