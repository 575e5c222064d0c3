// The client as a program: what its command line and its settings ask for, from the first scene to the end.
#pragma once

#include <string>

namespace HotFix_Project {

// Gives the exit code. Developers have more options than players, and pages to look around, which `showPage`
// shows by their names.
int RunClient(int count, char** arguments, void (*showPage)(const std::string& name) = nullptr);

}  // namespace HotFix_Project
