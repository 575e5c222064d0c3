// What every caller of OpenSSL needs: owners that free, and errors that throw. For .cpp files only.
#pragma once

#include <openssl/err.h>
#include <openssl/evp.h>

#include <memory>
#include <stdexcept>
#include <string>

namespace Net {

template <auto free>
struct FreeWith {
  template <class T>
  void operator()(T* thing) const {
    free(thing);
  }
};
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, FreeWith<EVP_CIPHER_CTX_free>>;

[[noreturn]] inline void ThrowCryptoError(const std::string& what) {
  char reason[256] = "no reason given";
  if (unsigned long code = ERR_get_error()) ERR_error_string_n(code, reason, sizeof reason);
  ERR_clear_error();
  throw std::runtime_error(what + ": " + reason);
}
inline void Require(bool worked, const char* what) {
  if (!worked) ThrowCryptoError(what);
}

}  // namespace Net
