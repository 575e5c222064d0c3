// What was said lately, and the words that are banned. Still to be written.
#pragma once

namespace HotFix_Project {

class ChatGameData {};

}  // namespace HotFix_Project
