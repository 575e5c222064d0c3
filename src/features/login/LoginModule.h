// The login screen: tells how the way into the game goes, and offers another one when it does not. Usually
// nobody has to touch it. What happens at the gateway meanwhile is in gateway/login.
#pragma once

#include "Code/Framework/core/Module.h"

namespace HotFix_Project {

class LoginModule : public Module {
  ProcessorList ListProcessors() override;
};

}  // namespace HotFix_Project
