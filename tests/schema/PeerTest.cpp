// Protobuf's own runtime, reading the same schema, is the peer: every class that it fills at random must come
// through our codec with every value in its place, and go back to it whole.
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <fstream>
#include <map>
#include <random>

#include "schema/Codec.h"
#include "schema/Files.h"
#include "schema/RecordJson.h"

namespace {

using namespace google::protobuf;
using Engine::Json;
using Schema::Description;

// Collects the classes by full name, those listed in the sections and those reached only through
// fields. The map keeps them sorted, so each class gets the same number, and with it the same
// random seeds, in every run.
std::map<std::string, const Description*> OurClasses() {
  std::map<std::string, const Description*> classes;
  // The lambda gets itself as an argument, because it can't use its own name while its type is
  // being deduced.
  auto add = [&](auto& self, const Description& schema) -> void {
    // Entered before its fields are followed: a class that contains itself, directly or through
    // others, is found here the second time, and the walk ends.
    if (!classes.emplace(schema.fullName, &schema).second) return;
    for (const Schema::Field& field : schema.fields) {
      // A map has a record for its entries even when its values are plain numbers, so map entries
      // land in the list too. The test skips them later.
      if (field.Type() == Schema::Type::Record || field.Shape() == Schema::Shape::Map)
        self(self, *field.record);
    }
  };
  for (auto* file : {&Schema::Files::cspb, &Schema::Files::messages, &Schema::Files::records}) {
    for (const Schema::Section& section : file->sections) {
      for (const Description* schema : section.records) add(add, *schema);
    }
  }
  return classes;
}

// Fills a message of the peer with random values, the same ones for the same seed. Fill goes
// through the fields and hands single ones to Set and elements to Add, which both come back to
// Fill for nested messages, until the depth runs out.
class Filler {
 public:
  explicit Filler(unsigned seed) : random(seed) {}

  void Fill(Message& message, int depth = 0) {
    const Reflection* reflection = message.GetReflection();
    for (int i = 0; i < message.GetDescriptor()->field_count(); ++i) {
      const FieldDescriptor* field = message.GetDescriptor()->field(i);
      if (field->is_repeated()) {
        // Up to 11 entries for a map and 3 elements for a list. None is possible too, so empty
        // containers are covered.
        for (int count = Below(field->is_map() ? 12 : 4); count > 0; --count)
          Add(message, *reflection, field, depth);
      } else if (field->containing_oneof() ? Below(3) == 0 : Below(4) > 0) {
        // A member of a choice is set one time in three and pushes out one set earlier, so the
        // last one set remains. Other fields are filled three times in four, which leaves some
        // absent.
        Set(message, *reflection, field, depth);
      }
    }
  }

 private:
  // From 0 to limit - 1; the limit must be above 0. A plain remainder is used because the standard
  // distributions may give different numbers with another library.
  int Below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
  // Never the default: what is chosen, but at its default, doesn't travel.
  template <class T>
  T Number() {
    // 127 is the last varint of one byte and 128 the first of two. The smallest signed values are
    // negative and take ten bytes.
    const T numbers[] = {1,
                         127,
                         128,
                         std::numeric_limits<T>::max(),
                         std::numeric_limits<T>::min(),
                         static_cast<T>(random() << 3 | 1)};
    T number = numbers[Below(6)];
    // For unsigned types the smallest value is 0, which would be the default, so it becomes 5.
    return number ? number : 5;
  }
  std::string Text() {
    static const char* texts[] = {"a", "fifteen letters", "longer than any short string", "中文名字😀"};
    return texts[Below(4)];
  }

  void Set(Message& message, const Reflection& reflection, const FieldDescriptor* field, int depth) {
    switch (field->cpp_type()) {
      case FieldDescriptor::CPPTYPE_INT32:
        return reflection.SetInt32(&message, field, Number<int32_t>());
      case FieldDescriptor::CPPTYPE_INT64:
        return reflection.SetInt64(&message, field, Number<int64_t>());
      case FieldDescriptor::CPPTYPE_UINT32:
        return reflection.SetUInt32(&message, field, Number<uint32_t>());
      case FieldDescriptor::CPPTYPE_ENUM:
        // The number needn't be one that the enum declares. It must come through as it is, and
        // ValueOf reads it as a plain number as well.
        return reflection.SetEnumValue(&message, field, Number<int32_t>());
      case FieldDescriptor::CPPTYPE_BOOL:
        return reflection.SetBool(&message, field, true);
      case FieldDescriptor::CPPTYPE_FLOAT:
        // Counting from 1 keeps this away from 0, which is the default.
        return reflection.SetFloat(&message, field, 0.1f * static_cast<float>(1 + Below(100)));
      case FieldDescriptor::CPPTYPE_DOUBLE:
        return reflection.SetDouble(&message, field, -0.7 * (1 + Below(100)));
      case FieldDescriptor::CPPTYPE_STRING:
        return reflection.SetString(&message, field, Text());
      case FieldDescriptor::CPPTYPE_MESSAGE: {
        // Asking for the mutable message already makes it present. At depth 4 it stays empty,
        // which ends classes that contain themselves and also tests records without content.
        Message* nested = reflection.MutableMessage(&message, field);
        if (depth < 4) Fill(*nested, depth + 1);
        return;
      }
      default:
        // A type without a case above, such as uint64, fails the test instead of going through
        // unfilled.
        FAIL() << field->full_name();
    }
  }
  void Add(Message& message, const Reflection& reflection, const FieldDescriptor* field, int depth) {
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32)
      return reflection.AddInt32(&message, field, Number<int32_t>());
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64)
      return reflection.AddInt64(&message, field, Number<int64_t>());
    if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING)
      return reflection.AddString(&message, field, Text());
    // Whatever isn't one of the three plain types above is taken for a message. A list of another
    // plain type needs its own branch before this, since AddMessage accepts message fields only.
    Message* element = reflection.AddMessage(&message, field);
    if (!field->is_map()) return depth < 4 ? Fill(*element, depth + 1) : void();
    // The entry was added before its key is set, so the size counts it already and the numbers
    // start at 1.
    SetKey(*element, reflection.FieldSize(message, field));
    Set(*element, *element->GetReflection(), element->GetDescriptor()->field(1), depth);
  }
  // No key twice.
  static void SetKey(Message& entry, int number) {
    const FieldDescriptor* key = entry.GetDescriptor()->field(0);
    const Reflection& reflection = *entry.GetReflection();
    if (key->cpp_type() == FieldDescriptor::CPPTYPE_STRING)
      return reflection.SetString(&entry, key, std::to_string(number));
    // Gives -2, -1, 0, 1 and so on: with three entries or more there is a key at its default,
    // which isn't written by every peer and must be read as 0.
    if (key->cpp_type() == FieldDescriptor::CPPTYPE_INT32)
      return reflection.SetInt32(&entry, key, number - 3);
    // The first key is 9,999,999,997, already too large for 32 bits.
    reflection.SetInt64(&entry, key, number * 10'000'000'000 - 3);
  }

  std::mt19937 random;
};

// The peer's message as the JSON that our record must give

// ------------------------------------------------

Json ToJson(const Message& message);

// The JSON of one field, or of one element when an index is given; -1 means that the field is
// single.
Json ValueOf(const Message& message, const FieldDescriptor* field, int index = -1) {
  const Reflection& reflection = *message.GetReflection();
  bool repeated = index >= 0;
  // Reflection may put the text here and return a reference to it, so the text has to be copied
  // into the Json before this goes out of scope.
  std::string scratch;
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return repeated ? reflection.GetRepeatedInt32(message, field, index)
                      : reflection.GetInt32(message, field);
    case FieldDescriptor::CPPTYPE_INT64:
      return repeated ? reflection.GetRepeatedInt64(message, field, index)
                      : reflection.GetInt64(message, field);
    case FieldDescriptor::CPPTYPE_UINT32:
      // Widened first: 4294967295 would turn into -1 as a 32-bit signed number.
      return static_cast<int64_t>(reflection.GetUInt32(message, field));
    case FieldDescriptor::CPPTYPE_ENUM:
      return reflection.GetEnumValue(message, field);
    case FieldDescriptor::CPPTYPE_BOOL:
      return reflection.GetBool(message, field);
    case FieldDescriptor::CPPTYPE_FLOAT:
      return reflection.GetFloat(message, field);
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return reflection.GetDouble(message, field);
    case FieldDescriptor::CPPTYPE_STRING: {
      if (repeated) return reflection.GetRepeatedStringReference(message, field, index, &scratch);
      const std::string& text = reflection.GetStringReference(message, field, &scratch);
      // Texts and raw bytes have the same C++ type; only the declared type tells them apart. Bytes
      // become a list of numbers, or null when there are none.
      if (field->type() == FieldDescriptor::TYPE_STRING) return text;
      if (text.empty()) return nullptr;
      Json bytes = Json::Array();
      // Through uint8_t, since char may be signed: E4 must give 228 and not -28.
      for (char byte : text) bytes.Add(static_cast<int32_t>(static_cast<uint8_t>(byte)));
      return bytes;
    }
    default:
      if (repeated) return ToJson(reflection.GetRepeatedMessage(message, field, index));
      // An absent record is null. Following it would give an object full of defaults, and would
      // never end for a class that contains itself.
      return reflection.HasField(message, field) ? ToJson(reflection.GetMessage(message, field)) : Json();
  }
}

Json ToJson(const Message& message) {
  static const std::set<std::string> wrappers = {"Int", "Long", "Bool", "Float", "Double", "String"};
  const Descriptor* descriptor = message.GetDescriptor();
  const Reflection& reflection = *message.GetReflection();
  // A wrapper stands in JSON as its bare value: one holding 5 is 5, and an absent one is null
  // through ValueOf.
  if (wrappers.contains(descriptor->name())) return ValueOf(message, descriptor->field(0));

  Json json = Json::Object();
  for (int i = 0; i < descriptor->field_count(); ++i) {
    const FieldDescriptor* field = descriptor->field(i);
    // Members of a choice that aren't set are left out altogether, while other fields always
    // appear, with their default if need be.
    if (field->containing_oneof() && !reflection.HasField(message, field)) continue;
    Json value = field->is_map() ? Json::Object() : field->is_repeated() ? Json::Array() : Json();
    for (int k = 0; field->is_repeated() && k < reflection.FieldSize(message, field); ++k) {
      if (!field->is_map()) {
        value.Add(ValueOf(message, field, k));
        continue;
      }
      const Message& entry = reflection.GetRepeatedMessage(message, field, k);
      // JSON names are texts, so a key like -2 becomes "-2".
      value.Set(ValueOf(entry, field->message_type()->field(0)).AsText(),
                ValueOf(entry, field->message_type()->field(1)));
    }
    json.Set(field->name(), field->is_repeated() ? value : ValueOf(message, field));
  }
  return json;
}

}  // namespace

TEST(Peer, AgreesOnEveryClass) {
  FileDescriptorSet files;
  std::ifstream stream(SCHEMA_SET, std::ios::binary);
  ASSERT_TRUE(files.ParseFromIstream(&stream));
  DescriptorPool pool;
  // The pool accepts a file only when those it imports are already in it, so the set has to list
  // them in that order.
  for (const FileDescriptorProto& file : files.file()) ASSERT_TRUE(pool.BuildFile(file)) << file.name();
  // Declared after the pool so that it is destroyed first: its prototypes use the pool's
  // descriptors.
  DynamicMessageFactory factory;

  int compared = 0;
  for (auto& [name, schema] : OurClasses()) {
    const Descriptor* descriptor = pool.FindMessageTypeByName(name);
    ASSERT_TRUE(descriptor) << name;
    if (descriptor->options().map_entry()) continue;
    ++compared;
    for (unsigned seed = 0; seed < 3; ++seed) {
      std::unique_ptr<Message> theirs(factory.GetPrototype(descriptor)->New());
      // Different for every class and round as long as there are fewer than 10,000 classes: the
      // twelfth gets 12, 10012 and 20012.
      Filler(seed * 10'000 + static_cast<unsigned>(compared)).Fill(*theirs);
      std::string sent = theirs->SerializeAsString();

      CodedInputStream reader({reinterpret_cast<const uint8_t*>(sent.data()), sent.size()});
      IMessage ours(Schema::Read(*schema, reader), *schema);
      Json json = Schema::ToJson(ours.Record(), *schema);
      // Double and String, the longest wrapper names, have six letters. Any class with a name that
      // short skips this comparison but still takes the ones below.
      if (descriptor->name().size() > 6) {  // the wrappers themselves are objects with a value
        std::string text = json.Write(), expected = ToJson(*theirs).Write();
        auto difference = std::ranges::mismatch(text, expected);
        size_t at = static_cast<size_t>(difference.in1 - text.begin());
        // Shows the text from up to 60 characters before the first difference. Both substr calls
        // stay in range, because mismatch stops at the end of the shorter text.
        ASSERT_TRUE(text == expected) << name << " differs at " << text.substr(at < 60 ? 0 : at - 60, 120)
                                      << " from " << expected.substr(at, 60);
      }

      // Starts from an empty record, so a member that the JSON lacks can't go unnoticed in the
      // comparison.
      IMessage copy(Schema::New(*schema), *schema);
      Schema::FromJson(json, copy.Record(), *schema);
      ASSERT_TRUE(Schema::Equal(ours, copy)) << name << " through JSON";

      CodedOutputStream writer;
      ours.Encode(writer);
      std::unique_ptr<Message> back(theirs->New());
      ASSERT_TRUE(back->ParseFromArray(writer.Bytes().data(), static_cast<int>(writer.Bytes().size())))
          << name;
      // Compares values and not bytes: our nested lengths are padded to five bytes, the peer's are
      // as short as possible.
      ASSERT_TRUE(util::MessageDifferencer::Equals(*theirs, *back)) << name;
    }
  }
  // Without a lower bound, a list of classes that came out empty or short would pass unnoticed.
  EXPECT_GT(compared, 1050);
}
