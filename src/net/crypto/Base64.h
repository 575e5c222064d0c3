#pragma once

#include <string>
#include <string_view>

#include "net/Bytes.h"

namespace Net {

std::string ToBase64(ByteView bytes);
Bytes FromBase64(std::string_view text);  // throws on what is none; line breaks are fine

}  // namespace Net
