#include "schema/Wire.h"

#include "engine/base/Text.h"

namespace Schema::Wire {

void Fail(Error error) {
  static constexpr const char* texts[] = {
      "Protocol message contained an invalid tag (zero).",
      "CodedInputStream encountered a malformed varint.",
      "CodedInputStream encountered an embedded string or message which claimed to have negative size.",
      "While parsing a protocol message, the input ended unexpectedly in the middle of a field.  This could "
      "mean either that the input has been truncated or that an embedded message misreported its own length.",
      "Protocol message had too many levels of nesting.  May be malicious.  Use "
      "CodedInputStream.SetRecursionLimit() to increase the depth limit.",
      "Protocol message was too large.  May be malicious.  Use CodedInputStream.SetSizeLimit() to increase "
      "the "
      "size limit.",
      "Completed reading a message while more data was available in the stream.",
      "SkipLastField called on an end-group tag, indicating that the corresponding start-group was missing",
      "A map of a protocol message has two entries with the same key.",
  };
  throw InvalidProtocolBufferException(texts[static_cast<int>(error)]);
}

void WriteLongLength(uint8_t* at, uint64_t length) {
  if (length >> 7 * lengthSize)
    throw std::runtime_error(std::to_string(length >> 7 * lengthSize) + "is big than int32");
  for (int i = 0; i < lengthSize; ++i, length >>= 7) at[i] = static_cast<uint8_t>(length | 0x80);
  at[lengthSize - 1] &= 0x7F;
}

const uint8_t* ReadLongVarint(const uint8_t* at, const uint8_t* end, uint64_t& value) {
  value = 0;
  for (int shift = 0; shift < 7 * longestVarint; shift += 7) {
    if (at >= end) Fail(Error::Truncated);
    uint8_t byte = *at++;
    value |= static_cast<uint64_t>(byte & 0x7F) << shift;
    if (byte < 0x80) return at;
  }
  Fail(Error::MalformedVarint);
}

std::string ReadBrokenText(std::string_view bytes) { return Engine::ToValidUtf8(bytes); }

bool IsUtf8(const uint8_t* text, size_t size) {
  const uint8_t* end = text + size;
  auto continues = [&](int i) { return (text[i] & 0xC0) == 0x80; };
  while (text < end) {
    uint8_t lead = *text;
    ptrdiff_t left = end - text;
    if (lead < 0x80) {
      text += 1;
    } else if (lead >= 0xE1 && lead <= 0xEC && left > 2 && continues(1) && continues(2)) {
      text += 3;
    } else {
      size_t position = 0;
      std::string_view rest(reinterpret_cast<const char*>(text), static_cast<size_t>(left));
      if (Engine::NextCodePoint(rest, position) == 0xFFFD && rest.substr(0, 3) != "\uFFFD") return false;
      text += position;
    }
  }
  return true;
}

const uint8_t* Skip(uint32_t tag, const uint8_t* at, const uint8_t* end, int depth) {
  auto skipBytes = [&](uint64_t count) {
    if (count > static_cast<uint64_t>(end - at)) Fail(Error::Truncated);
    return at + count;
  };
  uint64_t value;
  size_t length;
  switch (WireFormat::GetTagWireType(tag)) {
    case WireFormat::Varint:
      return ReadVarint(at, end, value);
    case WireFormat::Fixed64:
      return skipBytes(8);
    case WireFormat::LengthDelimited:
      at = ReadLength(at, end, length);
      return at + length;
    case WireFormat::Fixed32:
      return skipBytes(4);
    case WireFormat::EndGroup:
      Fail(Error::LoneEndGroup);
    case WireFormat::StartGroup:
      break;
    default:
      return at;
  }

  if (depth <= 0) Fail(Error::RecursionLimit);
  int32_t number = WireFormat::GetTagFieldNumber(tag);
  while (true) {
    if (at == end) Fail(Error::Truncated);
    at = ReadVarint(at, end, value);
    uint32_t inner = static_cast<uint32_t>(value);
    if (inner == 0) Fail(Error::InvalidTag);
    if (WireFormat::GetTagWireType(inner) != WireFormat::EndGroup) {
      at = Skip(inner, at, end, depth - 1);
      continue;
    }
    if (int32_t ended = WireFormat::GetTagFieldNumber(inner); ended != number) {
      throw InvalidProtocolBufferException("Mismatched end-group tag. Started with field " +
                                           std::to_string(number) + "; ended with field " +
                                           std::to_string(ended));
    }
    return at;
  }
}

}  // namespace Schema::Wire
