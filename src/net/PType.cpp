/*
 * Keeps one registry that ties names to types, and the short names of messages to hashed ids in
 * both directions. A name has to go through RegisterType before it can be looked up. Two optional
 * functions extend how messages are made and recognised.
 */
#include "net/PType.h"

#include <stdexcept>

#include "engine/base/Global.h"
#include "engine/base/Text.h"

namespace {

constinit Engine::Global<PType> current;

}  // namespace

PType& PType::Current() { return *current; }

void PType::RegisterType(const std::string& metaName, const Type& type) {
  current->m_Types.insert_or_assign(metaName, type);
  if (type.enumeration) return;
  // Without a dot rfind gives npos, and npos + 1 is 0, so the whole name stays; "a.b.Login" gives
  // "Login".
  std::string name = type.fullName.substr(type.fullName.rfind('.') + 1);
  uint32_t id = BKDRHash(name);
  current->MsgNameID[name] = id;
  current->MsgIDName[id] = name;
}

const PType::Type& PType::FindType(const std::string& metaName) {
  auto found = current->m_Types.find(metaName);
  if (found != current->m_Types.end()) return found->second;
  throw std::runtime_error(Engine::Format("PropertyMeta : {0} is not registered!", {metaName}));
}

uint32_t PType::BKDRHash(std::string_view text) {
  uint32_t hash = 0;
  // Goes by UTF-16 units, not bytes, and wraps at 32 bits: "AB" gives 65 * 131 + 66 = 8581.
  for (char16_t unit : Engine::ToUtf16(text)) hash = hash * 131 + unit;
  return hash;
}

uint32_t PType::MsgName2ID(const std::string& name) { return current->MsgNameID.at(name); }
const std::string& PType::MsgID2Name(uint32_t id) { return current->MsgIDName.at(id); }

IMessage PType::CreateInstance(const Type& type) {
  if (type.message) return {Schema::New(*type.message), *type.message};
  if (current->CreateInstanceFunc) return current->CreateInstanceFunc(type.fullName);
  throw std::logic_error(type.fullName + " is no message class");
}

PType::Type PType::GetPType(const IMessage& message) {
  // A registered function is asked first, even for compiled-in classes; CreateInstance turns to
  // its function only when there is no description.
  return current->GetRealTypeFunc ? current->GetRealTypeFunc(message) : Type(*message.Description());
}

void PType::RegisterFunctionCreateInstance(DelegateFunctionCreateInstance function) {
  current->CreateInstanceFunc = std::move(function);
}
void PType::RegisterFunctionGetRealType(DelegateFunctionGetRealType function) {
  current->GetRealTypeFunc = std::move(function);
}
