# The peer to measure against: protobuf's own classes for the same schema, in a package of their own.
find_package(Protobuf REQUIRED)
set(peer ${CMAKE_CURRENT_BINARY_DIR}/peer)
set(schema ${PROJECT_SOURCE_DIR}/src/schema)
file(MAKE_DIRECTORY ${peer}/messages)
file(GLOB sections CONFIGURE_DEPENDS RELATIVE ${schema} ${schema}/messages/*.proto)
set(peer_protos options.proto records.proto messages.proto ${sections})
list(TRANSFORM peer_protos PREPEND ${schema}/ OUTPUT_VARIABLE protos)
list(TRANSFORM peer_protos REPLACE "(.*)\\.proto" "${peer}/\\1.pb.cc" OUTPUT_VARIABLE peer_sources)
add_custom_command(
  OUTPUT ${peer_sources}
  COMMAND sh -c "for file; do sed 's/^package Game.Protocols;/package peer;/' ${schema}/$file >$file; done" sh ${peer_protos}
  COMMAND protobuf::protoc --cpp_out=${peer} -I${peer} ${peer_protos}
  WORKING_DIRECTORY ${peer}
  DEPENDS ${protos}
  VERBATIM)
add_library(peer STATIC EXCLUDE_FROM_ALL ${peer_sources})
target_include_directories(peer SYSTEM PUBLIC ${peer})
target_link_libraries(peer PUBLIC protobuf::libprotobuf)
target_link_libraries(bench_records_code peer)
set_target_properties(bench_records_code PROPERTIES EXCLUDE_FROM_ALL TRUE)  # its peer takes long to compile
