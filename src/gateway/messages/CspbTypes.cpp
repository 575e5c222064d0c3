/*
 * Enters the records and enumerations of the schema's first sections in PType under their full
 * names; tables must not exceed the number of sections.
 */
#include "gateway/messages/CspbTypes.h"

#include "net/PType.h"
#include "schema/Files.h"

void Gateway::RegisterTypes(int tables) {
  for (const Schema::Section& section : Schema::Files::cspb.sections.first(tables)) {
    for (auto* message : section.records) PType::RegisterType(std::string(message->fullName), *message);
    for (auto* enumeration : section.enumerations) {
      PType::RegisterType(std::string(enumeration->fullName), *enumeration);
    }
  }
}
