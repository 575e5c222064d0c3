// The coded streams by themselves, as code that writes a message by hand uses them.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "schema/CodedInputStream.h"
#include "schema/CodedOutputStream.h"

namespace {

// Runs a read over the bytes and returns the text of the exception, or an empty string if nothing
// was thrown, which then fails the comparisons below.
template <class Read>
std::string ErrorOf(std::vector<uint8_t> bytes, Read read) {
  CodedInputStream reader(bytes);
  try {
    read(reader);
  } catch (const std::exception& problem) {
    return problem.what();
  }
  return "";
}

}  // namespace

TEST(CodedStreams, GiveBackWhatWasWritten) {
  CodedOutputStream writer;
  writer.WriteTag(20, WireFormat::LengthDelimited);
  writer.WriteMessage([](CodedOutputStream& body) {
    // With one argument the tag is given ready-made: 8 is field 1 as a varint, 18 is field 2 with
    // a length, (2 << 3) | 2.
    body.WriteTag(8);
    body.WriteSInt32(-70);
    body.WriteTag(18);
    body.WriteRepeated([](CodedOutputStream& list) {
      // Negative numbers take ten bytes as plain varints and 300 takes two, so elements of
      // different length share one list of 22 bytes.
      for (int64_t element : {INT64_MIN, int64_t{-1}, int64_t{300}}) list.WriteInt64(element);
    });
  });
  writer.WriteSInt64(INT64_MIN);
  writer.WriteDouble(-0.5);
  writer.WriteFloat(1.5f);
  writer.WriteBool(true);
  writer.WriteString("中文");

  CodedInputStream reader(writer.Bytes());
  // A tag that does not match must stay unread, or the next ReadTag would miss field 20.
  EXPECT_FALSE(reader.MaybeConsumeTag(8));
  EXPECT_EQ(WireFormat::GetTagFieldNumber(reader.ReadTag()), 20);
  std::vector<int64_t> list;
  reader.ReadMessage([&](CodedInputStream& body) {
    EXPECT_EQ(body.ReadTag(), 8);
    EXPECT_EQ(body.ReadSInt32(), -70);
    EXPECT_EQ(body.ReadTag(), 18);
    body.ReadRepeated([&](CodedInputStream& element) { list.push_back(element.ReadInt64()); });
    EXPECT_EQ(body.ReadTag(), 0) << "the value ends, the bytes go on";
  });
  EXPECT_EQ(list, (std::vector<int64_t>{INT64_MIN, -1, 300}));
  EXPECT_EQ(reader.ReadSInt64(), INT64_MIN);
  EXPECT_EQ(reader.ReadDouble(), -0.5);
  EXPECT_EQ(reader.ReadFloat(), 1.5f);
  EXPECT_TRUE(reader.ReadBool());
  EXPECT_EQ(reader.ReadString(), "中文");
  EXPECT_TRUE(reader.IsAtEnd());
}

TEST(CodedStreams, SayWhatIsWrong) {
  // The lambda receives itself as an argument, since it cannot name itself within its own body.
  auto nest = [](auto& self, CodedInputStream& reader) -> void {
    reader.ReadMessage([&](CodedInputStream& inner) { self(self, inner); });
  };
  std::vector<uint8_t> deep;
  // The bytes run 99, 98, down to 0, and each is the exact length of what follows it. That makes a
  // hundred properly nested messages, so that depth is the complaint and not a wrong length.
  for (int length = 100; length > 0; --length) deep.push_back(static_cast<uint8_t>(length - 1));
  EXPECT_NE(ErrorOf(deep, [&](auto& reader) { nest(nest, reader); }).find("too many levels"),
            std::string::npos);
  // The length is 2, but the body reads only the tag 8 and leaves the 1 behind.
  EXPECT_NE(ErrorOf({2, 8, 1}, [](auto& reader) { reader.ReadMessage([](auto& body) { body.ReadTag(); }); })
                .find("more data was available"),
            std::string::npos);
  EXPECT_EQ(ErrorOf({}, [](auto& reader) { reader.SkipLastField(); }),
            "SkipLastField cannot be called at the end of a stream");
  // The hundred bytes are one more than the size limit of 99.
  EXPECT_THROW(CodedInputStream::CreateWithLimits(deep, 99, 64), InvalidProtocolBufferException);

  uint8_t flat[2];
  CodedOutputStream writer(flat);
  // 300 becomes the two bytes AC 02 and fills the array exactly, so even a single further byte has
  // to fail.
  writer.WriteInt32(300);
  EXPECT_EQ(writer.SpaceLeft(), 0);
  EXPECT_THROW(writer.WriteBool(true), OutOfSpaceException);

  Engine::LogCapture log;
  CodedOutputStream text;
  // A default view has a null pointer, unlike "". It is logged, yet still written as a length of
  // 0, so the stream stays readable.
  text.WriteString(std::string_view());
  EXPECT_EQ(text.Position(), 1);
  EXPECT_TRUE(log.Contains("CodedOutputStream.WriteString, meet a null value!"));
}
