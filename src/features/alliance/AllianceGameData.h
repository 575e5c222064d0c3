// What the client knows of the player's alliance. Still to be written.
#pragma once

namespace HotFix_Project {

class AllianceGameData {};

}  // namespace HotFix_Project
