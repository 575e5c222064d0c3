// Screens of the alliance whose classes only their own .cpp knows, for the modules that list them.
#pragma once

#include <memory>

#include "Code/Framework/core/Processor.h"

namespace HotFix_Project {

std::unique_ptr<Processor> MakeAllianceCards();  // what is told of one alliance
std::unique_ptr<Processor> MakeAllianceFlagProcessor();
std::unique_ptr<Processor> MakeAllianceTitleProcessor();
std::unique_ptr<Processor> MakeAllianceLanguageProcessor();
std::unique_ptr<Processor> MakeAllianceMemberInfoProcessor();
std::unique_ptr<Processor> MakeAllianceAuthorityProcessor();
std::unique_ptr<Processor> MakeAllianceInviteProcessor();
std::unique_ptr<Processor> MakeAllianceTreasureChestProcessor();
std::unique_ptr<Processor> MakeAlliancePlannedPanels();
std::unique_ptr<Processor> MakeAllianceNews();  // no screen: it keeps what the server tells any of them

}  // namespace HotFix_Project
