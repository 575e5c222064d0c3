// The login screen.
#pragma once

#include "boot/Pending.h"

namespace HotFix_Project {

class LoginProcessor : public PendingProcessor {};

class LoginModule : public Module {
  ProcessorList ListProcessors() override { return New<LoginProcessor>(); }
};

}  // namespace HotFix_Project
