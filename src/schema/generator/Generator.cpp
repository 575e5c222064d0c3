// Protobuf's compiler reads the .proto files and hands them to this plug-in, which writes for each of them a
// header with plain structs and enumerations and a source file with their descriptions.
#include <google/protobuf/compiler/code_generator.h>
#include <google/protobuf/compiler/plugin.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/io/printer.h>
#include <google/protobuf/io/zero_copy_stream.h>
#include <google/protobuf/unknown_field_set.h>

#include <climits>
#include <cstdio>
#include <map>
#include <set>

namespace {

using namespace google::protobuf;
using std::string;

// Names and types

// The numbers of the options in options.proto.
enum class Option { Id = 50000, LoadPosition, SingleRow, KeyColumn, Secret = 50000 };

template <class T>
const UnknownField* Find(const T* item, Option option) {
  const UnknownFieldSet& fields = item->options().GetReflection()->GetUnknownFields(item->options());
  for (int i = 0; i < fields.field_count(); ++i) {
    if (fields.field(i).number() == static_cast<int>(option)) return &fields.field(i);
  }
  return nullptr;
}
int64_t NumberOf(const Descriptor* message, Option option) {
  const UnknownField* found = Find(message, option);
  return found ? static_cast<int64_t>(found->varint()) : 0;
}

string Replace(string text, const string& what, const string& with) {
  for (size_t at = 0; (at = text.find(what, at)) != string::npos; at += with.size()) {
    text.replace(at, what.size(), with);
  }
  return text;
}
string Quote(const string& text) { return '"' + text + '"'; }

bool IsTables(const FileDescriptor* file) { return file->package() == "Game.Meta"; }

// A table's columns are a base of the class that bears the table's name.
string NamespaceOf(const FileDescriptor* file) {
  return Replace(file->package(), ".", "::") + (IsTables(file) ? "::Columns" : "");
}
template <class T>
string NameOf(const T* type) {
  string inner = type->full_name().substr(type->file()->package().size() + 1);
  return "::" + NamespaceOf(type->file()) + "::" + Replace(inner, ".", "::");
}

// Fields of these types hold their value at once; to be there and to be 0 are two things.
bool IsWrapper(const Descriptor* message) {
  static const std::set<string> wrappers = {"Int", "Long", "Bool", "Float", "Double", "String"};
  return message->file()->package() == "Game.Protocols" && wrappers.count(message->name());
}
// The numbers of one column; they live in their row.
bool IsTuple(const Descriptor* message) {
  return IsTables(message->file()) && message->name().rfind("Tuple", 0) == 0;
}

string ElementOf(const FieldDescriptor* field);

string TupleOf(const Descriptor* message) {
  string parts;
  for (int i = 0; i < message->field_count(); ++i) parts += (i ? ", " : "") + ElementOf(message->field(i));
  return "::Game::Meta::Tuple" + string(message->field_count() == 3 ? "3" : "") + "<" + parts + ">";
}

string ElementOf(const FieldDescriptor* field) {
  switch (field->type()) {
    case FieldDescriptor::TYPE_INT32:
    case FieldDescriptor::TYPE_SINT32:
      return "int32_t";
    case FieldDescriptor::TYPE_INT64:
    case FieldDescriptor::TYPE_SINT64:
      return "int64_t";
    case FieldDescriptor::TYPE_UINT32:
      return "uint32_t";
    case FieldDescriptor::TYPE_BOOL:
      return "bool";
    case FieldDescriptor::TYPE_FLOAT:
      return "float";
    case FieldDescriptor::TYPE_DOUBLE:
      return "double";
    case FieldDescriptor::TYPE_STRING:
      return "std::string";
    case FieldDescriptor::TYPE_BYTES:
      return "std::optional<std::vector<uint8_t>>";
    case FieldDescriptor::TYPE_ENUM:
      return NameOf(field->enum_type());
    case FieldDescriptor::TYPE_MESSAGE:
      if (IsWrapper(field->message_type())) return ElementOf(field->message_type()->field(0));
      if (IsTuple(field->message_type())) return TupleOf(field->message_type());
      return "std::shared_ptr<" + NameOf(field->message_type()) + ">";
    default:
      fprintf(stderr, "%s has a type that no record uses\n", field->full_name().c_str());
      exit(1);
  }
}

string TypeOf(const FieldDescriptor* field) {
  if (field->is_map()) {
    return "::Engine::OrderedMap<" + ElementOf(field->message_type()->field(0)) + ", " +
           ElementOf(field->message_type()->field(1)) + ">";
  }
  if (field->is_repeated()) return "std::vector<" + ElementOf(field) + ">";
  if (field->message_type() && IsWrapper(field->message_type()))
    return "std::optional<" + ElementOf(field) + ">";
  return ElementOf(field);
}

// Numbers say their default; all else starts empty by itself.
string DefaultOf(const FieldDescriptor* field) {
  if (field->is_repeated() || field->type() == FieldDescriptor::TYPE_STRING) return "";
  if (field->type() == FieldDescriptor::TYPE_MESSAGE || field->type() == FieldDescriptor::TYPE_BYTES)
    return "";
  if (field->type() == FieldDescriptor::TYPE_ENUM) return "{}";
  return field->type() == FieldDescriptor::TYPE_BOOL ? " = false" : " = 0";
}

// The header

string Comment(const string& text, const string& indent) {
  string lines;
  for (size_t at = 0; at < text.size();) {
    size_t end = std::min(text.find('\n', at), text.size());
    lines += indent + "//" + text.substr(at, end - at) + "\n";
    at = end + 1;
  }
  return lines;
}
template <class T>
string CommentBefore(const T* item, const string& indent) {
  SourceLocation place;
  return item->GetSourceLocation(&place) ? Comment(place.leading_comments, indent) : "";
}
template <class T>
string CommentBehind(const T* item) {
  SourceLocation place;
  if (!item->GetSourceLocation(&place) || place.trailing_comments.empty()) return "\n";
  return "  " + Comment(place.trailing_comments, "");
}

string Declare(const EnumDescriptor* type, const string& indent) {
  string text = CommentBefore(type, indent) + indent + "enum class " + type->name() + " : int32_t {\n";
  for (int i = 0; i < type->value_count(); ++i) {
    const EnumValueDescriptor* value = type->value(i);
    text +=
        indent + "  " + value->name() + " = " + std::to_string(value->number()) + "," + CommentBehind(value);
  }
  return text + indent + "};\n";
}

// The members by which the fields of a choice look like fields of their own.
string DeclareChoice(const OneofDescriptor* choice, const string& indent) {
  bool onlyRecords = true;
  for (int i = 0; i < choice->field_count(); ++i) onlyRecords &= choice->field(i)->message_type() != nullptr;
  string text = indent + "::Schema::Choice " + choice->name() + ";\n";
  for (int i = 0; i < choice->field_count(); ++i) {
    const FieldDescriptor* field = choice->field(i);
    string type = ElementOf(field), number = std::to_string(field->number()), slot = choice->name();
    string get = slot + ".Get<" + type + ">(" + number + ")",
           set = slot + ".Set(" + number + ", std::move(newValue))";
    if (field->message_type()) {
      get = "std::static_pointer_cast<" + NameOf(field->message_type()) + ">(" + slot +
            ".Get<std::shared_ptr<void>>(" + number + "))";
      set = slot + ".Set<std::shared_ptr<void>>(" + number + ", std::move(newValue))";
      // In a choice that also holds numbers and texts, no record means no current field.
      if (!onlyRecords) set = "newValue ? " + set + " : void(" + slot + " = {})";
    }
    text += indent + type + " " + field->name() + "() const { return " + get + "; }" + CommentBehind(field);
    text += indent + "void Set" + field->name() + "(" + type + " newValue) { " + set + "; }\n";
    text += indent + "bool ShouldSerialize" + field->name() + "() const { return " + slot +
            ".current == " + number + "; }\n";
    text += indent + "void Reset" + field->name() + "() { " + slot + ".Reset(" + number + "); }\n";
  }
  return text;
}

string Declare(const Descriptor* message, const string& indent) {
  string text = CommentBefore(message, indent) + indent + "struct " + message->name() + " {\n";
  string inner = indent + "  ";
  for (int i = 0; i < message->enum_type_count(); ++i) text += Declare(message->enum_type(i), inner);
  for (int i = 0; i < message->nested_type_count(); ++i) {
    if (!message->nested_type(i)->options().map_entry()) text += Declare(message->nested_type(i), inner);
  }
  for (int i = 0; i < message->field_count(); ++i) {
    const FieldDescriptor* field = message->field(i);
    if (const OneofDescriptor* choice = field->containing_oneof()) {
      if (choice->field(0) == field) text += DeclareChoice(choice, inner);
      continue;
    }
    text += CommentBefore(field, inner) + inner + TypeOf(field) + " " + field->name() + DefaultOf(field) +
            ";" + CommentBehind(field);
  }
  return text + inner + "static const ::Schema::Description schema;\n" + indent + "};\n";
}

// The places of each state record's fields, which are the elements of the paths of state changes.
string DeclarePositions(const FileDescriptor* file) {
  string text = "\nnamespace ModelsSchema {\n\ninline constexpr std::string_view Any = \"*\";\n\n";
  for (int i = 0; i < file->message_type_count(); ++i) {
    const Descriptor* message = file->message_type(i);
    const string& name = message->name();
    if (name.size() < 6 || name[0] != 'M' || name.substr(name.size() - 4) != "Data") continue;
    string shortName = name.substr(1, name.size() - 5);
    text += "enum class " + shortName + " : int32_t {";
    for (int k = 0; k < message->field_count(); ++k) text += (k ? ", " : " ") + message->field(k)->name();
    text += " };\ninline const ::Schema::Description& RecordOf(" + shortName + ") { return " +
            NameOf(message) + "::schema; }\n";
  }
  return text + "\n}  // namespace ModelsSchema\n";
}

string DeclareIds(const FileDescriptor* file) {
  string text;
  for (int i = 0; i < file->message_type_count(); ++i) {
    const Descriptor* message = file->message_type(i);
    if (int64_t id = NumberOf(message, Option::Id)) {
      text += "inline constexpr int32_t " + message->name() + " = " + std::to_string(id) + ";\n";
    }
  }
  return text == "" ? "" : "\nnamespace MsgIds {\n\n" + text + "\n}  // namespace MsgIds\n";
}

// All enumerations of the file, those inside of messages too.
template <class Visit>
void ForEachEnum(const FileDescriptor* file, Visit visit) {
  for (int i = 0; i < file->enum_type_count(); ++i) visit(file->enum_type(i));
  for (int i = 0; i < file->message_type_count(); ++i) {
    const Descriptor* message = file->message_type(i);
    for (int k = 0; k < message->enum_type_count(); ++k) visit(message->enum_type(k));
  }
}

string Header(const FileDescriptor* file, const string& name) {
  string text = "// Generated from " + file->name() + ".\n#pragma once\n\n";
  for (const char* header : {"cstdint", "memory", "optional", "string", "string_view", "vector"}) {
    text += "#include <" + string(header) + ">\n";
  }
  text +=
      "\n#include \"engine/base/OrderedMap.h\"\n#include \"schema/Choice.h\"\n#include "
      "\"schema/Description.h\"\n";
  for (int i = 0; i < file->dependency_count(); ++i) {
    const string& other = file->dependency(i)->name();
    if (other != "options.proto") text += "#include \"schema/" + other.substr(0, other.size() - 6) + ".h\"\n";
  }
  if (IsTables(file)) text += "#include \"schema/Tuple.h\"\n";

  text += "\nnamespace " + NamespaceOf(file) + " {\n\n";
  for (int i = 0; i < file->enum_type_count(); ++i) text += Declare(file->enum_type(i), "") + "\n";
  for (int i = 0; i < file->message_type_count(); ++i)
    text += "struct " + file->message_type(i)->name() + ";\n";
  for (int i = 0; i < file->message_type_count(); ++i) {
    const Descriptor* message = file->message_type(i);
    text += IsTuple(message)
                ? "struct " + message->name() + " {\n  static const ::Schema::Description schema;\n};\n"
                : "\n" + Declare(message, "");
  }
  if (name == "records") text += DeclarePositions(file);
  text += DeclareIds(file);
  text += "\n}  // namespace " + NamespaceOf(file) + "\n\n";
  ForEachEnum(file, [&](const EnumDescriptor* type) {
    text += "template <>\nconst Schema::Enumeration Schema::Members<" + NameOf(type) + ">::enumeration;\n";
  });
  return text;
}

// The descriptions

const char* KindOf(const FieldDescriptor* field) {
  switch (field->type()) {
    case FieldDescriptor::TYPE_INT32:
      return "Int32";
    case FieldDescriptor::TYPE_SINT32:
      return "SInt32";
    case FieldDescriptor::TYPE_INT64:
      return "Int64";
    case FieldDescriptor::TYPE_SINT64:
      return "SInt64";
    case FieldDescriptor::TYPE_UINT32:
      return "UInt32";
    case FieldDescriptor::TYPE_BOOL:
      return "Bool";
    case FieldDescriptor::TYPE_FLOAT:
      return "Float";
    case FieldDescriptor::TYPE_DOUBLE:
      return "Double";
    case FieldDescriptor::TYPE_STRING:
      return "Text";
    case FieldDescriptor::TYPE_BYTES:
      return "Bytes";
    case FieldDescriptor::TYPE_ENUM:
      return "Enum";
    default:
      if (IsWrapper(field->message_type())) return KindOf(field->message_type()->field(0));
      return IsTuple(field->message_type()) ? "Tuple" : "Record";
  }
}

const char* ShapeOf(const FieldDescriptor* field) {
  if (field->is_map()) return "Map";
  if (field->is_repeated()) return "List";
  if (field->containing_oneof()) return "OneOf";
  return field->message_type() && IsWrapper(field->message_type()) ? "Wrapped" : "Plain";
}

int WireTypeOf(const FieldDescriptor* field) {
  if (field->is_repeated()) return 2;
  switch (field->type()) {
    case FieldDescriptor::TYPE_FLOAT:
      return 5;
    case FieldDescriptor::TYPE_DOUBLE:
      return 1;
    case FieldDescriptor::TYPE_STRING:
    case FieldDescriptor::TYPE_BYTES:
    case FieldDescriptor::TYPE_MESSAGE:
      return 2;
    default:
      return 0;
  }
}

string Define(const EnumDescriptor* type) {
  string members = Replace(type->full_name(), ".", "_") + "_members";
  string text = "constinit const Enumeration::Member " + members + "[] = {\n";
  for (int i = 0; i < type->value_count(); ++i) {
    text +=
        "    {" + Quote(type->value(i)->name()) + ", " + std::to_string(type->value(i)->number()) + "},\n";
  }
  return text + "};\ntemplate <>\nconstinit const Enumeration Members<" + NameOf(type) + ">::enumeration{" +
         Quote(type->full_name()) + ", " + Quote(type->name()) + ", " + members + "};\n\n";
}

// One field's row: "Field{10, offsetof(Owner, name), Shape::Plain, Type::Text},".
string Row(const FieldDescriptor* field, const string& owner) {
  const OneofDescriptor* choice = field->containing_oneof();
  string text = "    Field{" + std::to_string(field->number() << 3 | WireTypeOf(field)) + ", offsetof(" +
                owner + ", " + (choice ? choice->name() : field->name()) + "), Shape::" + ShapeOf(field) +
                ", Type::" + KindOf(field);
  if (field->is_map()) {
    text += ", " + Replace(field->full_name(), ".", "_") + "_entry";
  } else if (field->enum_type()) {
    text += ", Members<" + NameOf(field->enum_type()) + ">::enumeration";
  } else if (field->message_type() && !IsWrapper(field->message_type())) {
    text += ", " + NameOf(field->message_type()) + "::schema";
  }
  return text + (Find(field, Option::Secret) ? "}.Secret(),\n" : "},\n");
}

const char* ContainerOf(const Descriptor* message) {
  if (message->name().rfind("DMap", 0) == 0) return "Map";
  if (message->name().rfind("DList", 0) == 0 || message->name().rfind("DSet", 0) == 0) return "List";
  return "None";
}

bool OwnsMemory(const FieldDescriptor* field) {
  if (field->is_repeated() || field->containing_oneof()) return true;
  if (field->message_type() && IsWrapper(field->message_type()))
    return OwnsMemory(field->message_type()->field(0));
  if (field->message_type()) return !IsTuple(field->message_type());
  return field->type() == FieldDescriptor::TYPE_STRING || field->type() == FieldDescriptor::TYPE_BYTES;
}

// The fields of a record and, with them, its description: "constinit const Description " + variable.
string Define(const Descriptor* message, const string& variable, const string& type) {
  string prefix = Replace(message->full_name(), ".", "_");
  string text, fields, names, owners;
  for (int i = 0; i < message->field_count(); ++i) {
    const FieldDescriptor* field = message->field(i);
    if (field->is_map()) {
      text += Define(field->message_type(), Replace(field->full_name(), ".", "_") + "_entry",
                     TypeOf(field) + "::Entry");
    }
    fields += Row(field, type);
    names += (i ? ", " : "") + Quote(field->name());
    if (OwnsMemory(field)) owners += (owners != "" ? ", " : "") + std::to_string(i);
  }
  if (message->field_count()) {
    text += "using " + prefix + " = " + type + ";\n";
    text += "constinit const Field " + prefix + "_fields[] = {\n" +
            Replace(fields, type + ",", prefix + ",") + "};\n";
    text += "constinit const std::string_view " + prefix + "_names[] = {" + names + "};\n";
  }
  if (owners != "") text += "constinit const uint8_t " + prefix + "_owners[] = {" + owners + "};\n";
  text += "constinit const Description " + variable + "{" + Quote(message->full_name()) + ", " +
          Quote(message->name()) + ", ";
  text += message->field_count() ? prefix + "_fields, " + prefix + "_names" : "{}, {}";
  text += owners != "" ? ", " + prefix + "_owners" : ", {}";
  text += ", sizeof(" + type + "), " + std::to_string(NumberOf(message, Option::Id)) +
          ", Container::" + ContainerOf(message) + (message->oneof_decl_count() ? ", true" : ", false") +
          "};\n\n";
  return text;
}

string Define(const Descriptor* message) {
  string text;
  for (int i = 0; i < message->nested_type_count(); ++i) {
    if (!message->nested_type(i)->options().map_entry()) text += Define(message->nested_type(i));
  }
  string name = NameOf(message).substr(2);
  return text + Define(message, name + "::schema", IsTuple(message) ? TupleOf(message) : name);
}

// "// ---- login: authentication, servers ----" begins the section "login".
template <class T>
string HeadingBefore(const T* item) {
  SourceLocation place;
  item->GetSourceLocation(&place);
  for (const string& comment : place.leading_detached_comments) {
    if (comment.rfind(" ---- ", 0) != 0) continue;
    string heading = comment.substr(6, comment.find_first_of(":-", 6) - 6);
    return heading.substr(0, heading.find_last_not_of(' ') + 1);
  }
  return "";
}

// Every record and enumeration that is no part of another one, by the headings of the file.
string DefineSections(const FileDescriptor* file, const string& name) {
  std::map<int, string> headings, records, enumerations;  // by line
  auto collect = [&](const auto* item, std::map<int, string>& into, const string& address) {
    SourceLocation place;
    item->GetSourceLocation(&place);
    if (string heading = HeadingBefore(item); heading != "") headings[place.start_line] = heading;
    into[place.start_line] = "    &" + address + ",\n";
  };
  for (int i = 0; i < file->message_type_count(); ++i) {
    collect(file->message_type(i), records, NameOf(file->message_type(i)) + "::schema");
  }
  for (int i = 0; i < file->enum_type_count(); ++i) {
    collect(file->enum_type(i), enumerations, "Members<" + NameOf(file->enum_type(i)) + ">::enumeration");
  }

  string arrays, sections;
  for (auto heading = headings.begin(); heading != headings.end(); ++heading) {
    auto next = std::next(heading);
    int end = next == headings.end() ? INT_MAX : next->first;
    sections += "    {" + Quote(heading->second);
    auto list = [&](const char* type, const std::map<int, string>& items) {
      string members;
      for (auto item = items.lower_bound(heading->first); item != items.lower_bound(end); ++item) {
        members += item->second;
      }
      string variable = name + "_" + type + std::to_string(heading->first);
      if (members != "")
        arrays += "constinit const " + string(type) + "* const " + variable + "[] = {\n" + members + "};\n";
      sections += members == "" ? ", {}" : ", " + variable;
    };
    list("Description", records);
    list("Enumeration", enumerations);
    sections += "},\n";
  }
  return arrays + "constinit const Section " + name + "_sections[] = {\n" + sections +
         "};\nconstinit const File Schema::Files::" + name + "{" + name + "_sections};\n";
}

// The messages of all files that this one imports. A message whose id another one has would never arrive.
string DefineMessages(const FileDescriptor* file) {
  std::map<int64_t, string> owners;
  string text = "constinit const Description* const messages_all[] = {\n";
  for (int i = 0; i < file->dependency_count(); ++i) {
    for (int k = 0; k < file->dependency(i)->message_type_count(); ++k) {
      const Descriptor* message = file->dependency(i)->message_type(k);
      int64_t id = NumberOf(message, Option::Id);
      if (auto [owner, isFree] = owners.emplace(id, message->name()); id && !isFree) {
        fprintf(stderr, "%s has the id %d, which is that of %s\n", message->name().c_str(),
                static_cast<int>(id), owner->second.c_str());
        exit(1);
      }
      text += "    &" + NameOf(message) + "::schema,\n";
    }
  }
  return text + "};\nconstinit const Section messages_sections[] = {{\"messages\", messages_all, {}}};\n" +
         "constinit const File Schema::Files::messages{messages_sections};\n";
}

// The tables of all files that this one imports, in the order of loading.
string DefineTables(const FileDescriptor* file) {
  std::multimap<int64_t, string> rows;
  for (int i = 0; i < file->dependency_count(); ++i) {
    for (int k = 0; k < file->dependency(i)->message_type_count(); ++k) {
      const Descriptor* message = file->dependency(i)->message_type(k);
      const UnknownField* key = Find(message, Option::KeyColumn);
      string keyName = key ? key->length_delimited() : "id";
      int column = NumberOf(message, Option::SingleRow) ? -1 : message->FindFieldByName(keyName)->index();
      int64_t position = NumberOf(message, Option::LoadPosition);
      rows.emplace(position ? position : INT_MAX, "    {&" + NameOf(message) + "::schema, " +
                                                      std::to_string(position) + ", " +
                                                      std::to_string(column) + "},\n");
    }
  }
  string text = "constinit const Table tables_all[] = {\n";
  for (const auto& row : rows) text += row.second;
  return text + "};\nconstinit const std::span<const Table> Schema::Files::configuration = tables_all;\n";
}

string Source(const FileDescriptor* file, const string& name) {
  string text = "// Generated from " + file->name() + ".\n#include \"schema/" + name + ".h\"\n\n";
  text += "#include <cstddef>\n\n#include \"schema/Files.h\"\n\nnamespace Schema {\n\n";
  ForEachEnum(file, [&](const EnumDescriptor* type) { text += Define(type); });
  text += "}  // namespace Schema\n\nusing namespace Schema;\n\n";
  for (int i = 0; i < file->message_type_count(); ++i) text += Define(file->message_type(i));
  if (name == "tables") return text + DefineTables(file);
  if (name == "messages") return text + DefineMessages(file);
  bool isPart = name.find('/') != string::npos;  // of one of these two
  return isPart ? text : text + DefineSections(file, name);
}

class Generator : public compiler::CodeGenerator {
 public:
  bool Generate(const FileDescriptor* file, const string&, compiler::GeneratorContext* context,
                string*) const override {
    string name = file->name().substr(0, file->name().size() - 6);
    Write(context, name + ".h", Header(file, name));
    Write(context, name + ".cpp", Source(file, name));
    return true;
  }

 private:
  static void Write(compiler::GeneratorContext* context, const string& name, const string& text) {
    std::unique_ptr<io::ZeroCopyOutputStream> output(context->Open(name));
    io::Printer(output.get(), '$').PrintRaw(text);
  }
};

}  // namespace

int main(int count, char** arguments) {
  Generator generator;
  return compiler::PluginMain(count, arguments, &generator);
}
