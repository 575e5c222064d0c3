// What can be bought for money. Still to be written.
#pragma once

namespace HotFix_Project {

class PayGameData {};

}  // namespace HotFix_Project
