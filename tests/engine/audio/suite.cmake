target_compile_definitions(test_engine_audio PRIVATE SUITE="${CMAKE_CURRENT_SOURCE_DIR}/engine/audio")
