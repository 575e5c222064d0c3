# It also draws by itself, beside the engine.
pkg_check_modules(chip REQUIRED glesv2)
target_link_libraries(test_engine_draw ${chip_LINK_LIBRARIES})
