target_compile_definitions(test_device PRIVATE SUITE="${CMAKE_CURRENT_SOURCE_DIR}/device")
