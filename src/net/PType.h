// The gateway's messages by name. A message's id on the wire is the hash of its short name, so that client
// and gateway agree without a table. Filled while the gateway side starts, only read from then on.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "schema/IMessage.h"

class PType {
 public:
  // A message class, an enumeration, or just the name of a class that is not compiled in.
  struct Type {
    std::string fullName;
    const Schema::Description* message = nullptr;
    const Schema::Enumeration* enumeration = nullptr;

    Type(std::string_view fullName) : fullName(fullName) {}
    Type(const Schema::Description& message) : fullName(message.fullName), message(&message) {}
    Type(const Schema::Enumeration& enumeration)
        : fullName(enumeration.fullName), enumeration(&enumeration) {}
  };
  using DelegateFunctionCreateInstance = std::function<IMessage(const std::string& fullName)>;
  using DelegateFunctionGetRealType = std::function<Type(const IMessage&)>;

  static PType& Current();

  // Replaces what the name stood for. Messages, unlike enumerations, also get their id.
  static void RegisterType(const std::string& metaName, const Type& type);
  // Throws when the name was never registered.
  static const Type& FindType(const std::string& metaName);

  static uint32_t BKDRHash(std::string_view text);
  // By the short name of the class; both throw std::out_of_range when it was never registered.
  static uint32_t MsgName2ID(const std::string& name);
  static const std::string& MsgID2Name(uint32_t id);

  static IMessage CreateInstance(const Type& type);
  static Type GetPType(const IMessage& message);

  // How to make and recognise messages whose classes are not compiled in.
  static void RegisterFunctionCreateInstance(DelegateFunctionCreateInstance function);
  static void RegisterFunctionGetRealType(DelegateFunctionGetRealType function);

 private:
  std::unordered_map<std::string, Type> m_Types;
  std::unordered_map<std::string, uint32_t> MsgNameID;
  std::unordered_map<uint32_t, std::string> MsgIDName;
  DelegateFunctionCreateInstance CreateInstanceFunc;
  DelegateFunctionGetRealType GetRealTypeFunc;
};
