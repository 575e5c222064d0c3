# The peer to measure against: protobuf's own classes for the same schema, in a package of their own.
find_package(Protobuf REQUIRED)
set(peer ${CMAKE_CURRENT_BINARY_DIR}/peer)
foreach(name options records messages)
  set(source ${PROJECT_SOURCE_DIR}/src/schema/${name}.proto)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${source})
  file(READ ${source} text)
  string(REPLACE "package Game.Protocols;" "package peer;" text "${text}")
  file(CONFIGURE OUTPUT ${peer}/${name}.proto CONTENT "${text}" @ONLY)
  list(APPEND peer_protos ${name}.proto)
  list(APPEND peer_sources ${peer}/${name}.pb.cc)
endforeach()
add_custom_command(
  OUTPUT ${peer_sources}
  COMMAND protobuf::protoc --cpp_out=${peer} -I${peer} ${peer_protos}
  WORKING_DIRECTORY ${peer}
  DEPENDS ${PROJECT_SOURCE_DIR}/src/schema/records.proto ${PROJECT_SOURCE_DIR}/src/schema/messages.proto
  VERBATIM)
add_library(peer STATIC EXCLUDE_FROM_ALL ${peer_sources})
target_include_directories(peer SYSTEM PUBLIC ${peer})
target_link_libraries(peer PUBLIC protobuf::libprotobuf)
target_link_libraries(bench_records_code peer)
set_target_properties(bench_records_code PROPERTIES EXCLUDE_FROM_ALL TRUE)  # its peer takes long to compile
