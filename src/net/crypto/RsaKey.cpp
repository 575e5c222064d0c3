/*
 * Wraps an OpenSSL RSA key: makes it, reads and writes it as DER or XML, and encrypts, decrypts,
 * signs and verifies with it. Generate, FromPublicDer and FromXml end in the private constructor,
 * which takes ownership and rejects null and other key types. The XML methods go by one table of
 * element and parameter names, and ReadXml serves both FromXml and KindOfXml. A failing OpenSSL
 * operation throws through Require, but Verify answers false.
 */
#include "net/crypto/RsaKey.h"

#include <openssl/core_names.h>
#include <openssl/param_build.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <algorithm>
#include <array>
#include <pugixml.hpp>

#include "net/crypto/Base64.h"
#include "net/crypto/OpenSsl.h"

namespace Net {

namespace {

using Context = std::unique_ptr<EVP_PKEY_CTX, FreeWith<EVP_PKEY_CTX_free>>;
using DigestContext = std::unique_ptr<EVP_MD_CTX, FreeWith<EVP_MD_CTX_free>>;
using Number = std::unique_ptr<BIGNUM, FreeWith<BN_clear_free>>;

struct XmlPart {
  const char* element;
  const char* parameter;
};
// The first two entries of the table are the public part; ToXml and KindOfXml split it here, so
// its order matters.
constexpr size_t publicParts = 2;
constexpr std::array<XmlPart, 8> xmlParts{{{"Modulus", OSSL_PKEY_PARAM_RSA_N},
                                           {"Exponent", OSSL_PKEY_PARAM_RSA_E},
                                           {"P", OSSL_PKEY_PARAM_RSA_FACTOR1},
                                           {"Q", OSSL_PKEY_PARAM_RSA_FACTOR2},
                                           {"DP", OSSL_PKEY_PARAM_RSA_EXPONENT1},
                                           {"DQ", OSSL_PKEY_PARAM_RSA_EXPONENT2},
                                           {"InverseQ", OSSL_PKEY_PARAM_RSA_COEFFICIENT1},
                                           {"D", OSSL_PKEY_PARAM_RSA_D}}};

// The parts in the order of xmlParts, empty where there is none; nothing when this is no key at all.
std::optional<std::array<Bytes, xmlParts.size()>> ReadXml(std::string_view xml) {
  pugi::xml_document document;
  pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
  // Malformed XML throws, whereas well-formed XML with another root element gives nullopt, which
  // KindOfXml turns into None.
  if (!result) throw std::runtime_error(std::string("Invalid XML: ") + result.description());
  pugi::xml_node root = document.document_element();
  if (std::string_view(root.name()) != "RSAKeyValue") return std::nullopt;
  std::array<Bytes, xmlParts.size()> parts;
  // A missing element reads as empty text in pugixml and so becomes an empty part, without an
  // error.
  for (size_t i = 0; i < parts.size(); i++)
    parts[i] = FromBase64(root.child(xmlParts[i].element).text().get());
  return parts;
}

Bytes Cipher(evp_pkey_st* key, ByteView input, bool encrypt) {
  Context context(EVP_PKEY_CTX_new(key, nullptr));
  auto run = encrypt ? EVP_PKEY_encrypt : EVP_PKEY_decrypt;
  Require(context && (encrypt ? EVP_PKEY_encrypt_init : EVP_PKEY_decrypt_init)(context.get()) > 0 &&
              EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_OAEP_PADDING) > 0,
          "RSA");
  size_t block = EVP_PKEY_get_size(key);
  // OAEP with SHA-1 takes two 20-byte hashes and 2 bytes: a 2048-bit key has blocks of 256 bytes
  // and encrypts 214 at a time, so 300 bytes are split into 214 + 86 and come out as 512.
  constexpr size_t paddingSize = 42;
  if (encrypt) block -= paddingSize;
  Bytes output;
  // Runs at least once, so that empty plain text still gives one block.
  do {
    ByteView part = input.first(std::min(block, input.size()));
    input = input.subspan(part.size());
    Bytes result(EVP_PKEY_get_size(key));
    size_t length = result.size();
    Require(run(context.get(), result.data(), &length, part.data(), part.size()) > 0, "RSA");
    output.insert(output.end(), result.begin(), result.begin() + length);
  } while (!input.empty());
  return output;
}

template <auto write>
Bytes ToDer(evp_pkey_st* key) {
  // Given a null pointer, OpenSSL allocates the buffer itself, so it has to be freed here; it is
  // wiped as well, since it may hold a private key.
  uint8_t* der = nullptr;
  int length = write(key, &der);
  Require(length > 0, "RSA key");
  Bytes bytes(der, der + length);
  OPENSSL_clear_free(der, length);
  return bytes;
}

}  // namespace

// The shared_ptr owns the key before the check, so a rejected key is freed when the constructor
// throws. A failed generation or parse arrives as null and throws here too.
RsaKey::RsaKey(evp_pkey_st* key) : key(key, EVP_PKEY_free) {
  Require(key && EVP_PKEY_is_a(key, "RSA"), "RSA key");
}

RsaKey RsaKey::Generate(int32_t bits) { return RsaKey(EVP_RSA_gen(static_cast<unsigned>(bits))); }

RsaKey RsaKey::FromPublicDer(ByteView der) {
  const uint8_t* from = der.data();
  return RsaKey(d2i_PUBKEY(nullptr, &from, static_cast<long>(der.size())));
}
Bytes RsaKey::PublicDer() const { return ToDer<i2d_PUBKEY>(key.get()); }
Bytes RsaKey::PrivateDer() const { return ToDer<i2d_PrivateKey>(key.get()); }

RsaKey RsaKey::FromXml(std::string_view xml) {
  auto parts = ReadXml(xml);
  if (!parts) throw std::runtime_error("Invalid XML RSA key.");
  std::unique_ptr<OSSL_PARAM_BLD, FreeWith<OSSL_PARAM_BLD_free>> builder(OSSL_PARAM_BLD_new());
  // The builder keeps pointers to these numbers, so they must live until OSSL_PARAM_BLD_to_param
  // has run.
  std::array<Number, xmlParts.size()> numbers;
  for (size_t i = 0; i < parts->size(); i++) {
    const Bytes& part = (*parts)[i];
    // Absent parts are not pushed, which lets a public key through with only its modulus and
    // exponent.
    if (part.empty()) continue;
    numbers[i].reset(BN_bin2bn(part.data(), static_cast<int>(part.size()), nullptr));
    Require(OSSL_PARAM_BLD_push_BN(builder.get(), xmlParts[i].parameter, numbers[i].get()), "RSA key");
  }
  std::unique_ptr<OSSL_PARAM, FreeWith<OSSL_PARAM_free>> parameters(OSSL_PARAM_BLD_to_param(builder.get()));
  Context context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr));
  EVP_PKEY* key = nullptr;
  Require(EVP_PKEY_fromdata_init(context.get()) > 0 &&
              EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_KEYPAIR, parameters.get()) > 0,
          "RSA key");
  return RsaKey(key);
}

std::string RsaKey::ToXml(bool withPrivatePart) const {
  std::string xml = "<RSAKeyValue>";
  for (size_t i = 0; i < (withPrivatePart ? xmlParts.size() : publicParts); i++) {
    BIGNUM* read = nullptr;
    Require(EVP_PKEY_get_bn_param(key.get(), xmlParts[i].parameter, &read), "RSA key");
    Number number(read);
    // As many bytes as the value needs, without leading zeros: an exponent of 65537 takes 3 and
    // becomes AQAB.
    Bytes bytes(BN_num_bytes(read));
    BN_bn2bin(read, bytes.data());
    std::string name = xmlParts[i].element;
    xml += "<" + name + ">" + ToBase64(bytes) + "</" + name + ">";
  }
  return xml + "</RSAKeyValue>";
}

RsaKey::XmlKind RsaKey::KindOfXml(std::string_view xml) {
  auto parts = ReadXml(xml);
  if (!parts) return XmlKind::None;
  auto present = [](const Bytes& part) { return !part.empty(); };
  auto privateStart = parts->begin() + publicParts;
  // Both public parts are needed first. Modulus, Exponent and D alone are Partial, since five
  // private parts are missing; without D they are PublicOnly.
  if (!std::all_of(parts->begin(), privateStart, present)) return XmlKind::Partial;
  if (std::none_of(privateStart, parts->end(), present)) return XmlKind::PublicOnly;
  return std::all_of(privateStart, parts->end(), present) ? XmlKind::Complete : XmlKind::Partial;
}

Bytes RsaKey::Encrypt(ByteView plain) const { return Cipher(key.get(), plain, true); }
Bytes RsaKey::Decrypt(ByteView blocks) const { return Cipher(key.get(), blocks, false); }

Bytes RsaKey::Sign(ByteView message) const {
  DigestContext context(EVP_MD_CTX_new());
  Bytes signature(EVP_PKEY_get_size(key.get()));
  size_t length = signature.size();
  Require(EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, key.get()) > 0 &&
              EVP_DigestSign(context.get(), signature.data(), &length, message.data(), message.size()) > 0,
          "RSA signature");
  signature.resize(length);
  return signature;
}

bool RsaKey::Verify(ByteView message, ByteView signature) const {
  DigestContext context(EVP_MD_CTX_new());
  bool valid =
      EVP_DigestVerifyInit(context.get(), nullptr, EVP_sha256(), nullptr, key.get()) > 0 &&
      EVP_DigestVerify(context.get(), signature.data(), signature.size(), message.data(), message.size()) > 0;
  // A mismatch can leave entries in OpenSSL's error queue; ThrowCryptoError would name them as the
  // reason of a later, unrelated failure.
  ERR_clear_error();
  return valid;
}

}  // namespace Net
