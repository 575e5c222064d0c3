// Which language's texts serve a reader for whose own there are none.
#pragma once

#include <string>
#include <vector>

namespace Frame::Localization {

// His own first, then those that he reads, too.
std::vector<std::string> LanguagesFor(const std::string& reader);

}  // namespace Frame::Localization
