// An RSA key, public or with its private part. Copies share it.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "net/Bytes.h"

struct evp_pkey_st;

namespace Net {

class RsaKey {
 public:
  static RsaKey Generate(int32_t bits);
  static RsaKey FromPublicDer(ByteView der);
  Bytes PublicDer() const;
  Bytes PrivateDer() const;

  // <RSAKeyValue> with Modulus, Exponent and, for a private key, P, Q, DP, DQ, InverseQ and D in Base64.
  static RsaKey FromXml(std::string_view xml);
  std::string ToXml(bool withPrivatePart) const;
  enum class XmlKind { None, PublicOnly, Complete, Partial };
  static XmlKind KindOfXml(std::string_view xml);

  // OAEP with SHA-1. What is longer than one block becomes several, one behind the other.
  Bytes Encrypt(ByteView plain) const;
  Bytes Decrypt(ByteView blocks) const;

  // Proves that the signer holds the private part.
  Bytes Sign(ByteView message) const;
  bool Verify(ByteView message, ByteView signature) const;

 private:
  explicit RsaKey(evp_pkey_st* key);
  std::shared_ptr<evp_pkey_st> key;
};

}  // namespace Net
