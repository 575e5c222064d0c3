/*
 * Holds the throw that strict reading shares, quoting the rejected text.
 */
#include "Code/Framework/texts/Parsing.h"

namespace Frame::Utils {

void ThrowNoNumber(std::string_view text) {
  throw std::runtime_error("\"" + std::string(text) + "\" is not a number of the kind expected here");
}

}  // namespace Frame::Utils
