# Protobuf's own runtime, as the peer that our bytes must agree with.
find_package(Protobuf REQUIRED)
set(schema_set ${CMAKE_CURRENT_BINARY_DIR}/schema.pb)
set(protos ${PROJECT_SOURCE_DIR}/src/schema)
add_custom_command(
  OUTPUT ${schema_set}
  COMMAND protobuf::protoc --descriptor_set_out=${schema_set} --include_imports -I${protos} messages.proto cspb.proto
          client.proto save.proto tables.proto
  DEPENDS schema
  VERBATIM)
target_sources(test_schema PRIVATE ${schema_set})
target_link_libraries(test_schema protobuf::libprotobuf)
target_compile_definitions(test_schema PRIVATE SCHEMA_SET="${schema_set}")
