# Protobuf's own runtime, as the peer that our bytes must agree with.
find_package(Protobuf REQUIRED)
target_link_libraries(test_schema protobuf::libprotobuf)
target_compile_definitions(test_schema PRIVATE
  SCHEMA_SET="${CMAKE_BINARY_DIR}/src/schema/generated/schema/schema.pb")
