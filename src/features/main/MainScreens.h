// The parts of the main screen that stand in files of their own.
#pragma once

#include <memory>

#include "Code/Framework/core/Processor.h"

namespace HotFix_Project {

std::unique_ptr<Processor> MakeBackCityProcessor();
std::unique_ptr<Processor> MakePlayerInfoProcessor();
std::unique_ptr<Processor> MakeMarchQueueProcessor();

}  // namespace HotFix_Project
