// Registers the gateway's messages and enumerations by name. There is a table for each part of the protocol;
// each registers its own names and those of the tables before it.
#pragma once

namespace Gateway {

void RegisterTypes(int tables);

template <int tables>
struct CspbTypes {
  static void Initlize() { RegisterTypes(tables); }
  static void CspbTypes_Initlize() { Initlize(); }
};

}  // namespace Gateway

using CspbTypes_ack = Gateway::CspbTypes<1>;
using CspbTypes_def = Gateway::CspbTypes<2>;
using CspbTypes_login = Gateway::CspbTypes<3>;
using CspbTypes_ntf = Gateway::CspbTypes<4>;
using CspbTypes_req = Gateway::CspbTypes<5>;
using CspbTypes_struct = Gateway::CspbTypes<6>;
