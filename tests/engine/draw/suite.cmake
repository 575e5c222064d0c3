# It also draws by itself, beside the engine.
pkg_check_modules(chip REQUIRED glesv2)
target_link_libraries(test_engine_draw ${chip_LINK_LIBRARIES})
# On a chip that knows no more than OpenGL ES 2, as the driver plays it.
add_test(NAME engine/draw/older_chip COMMAND test_engine_draw --gtest_filter=Picture.IsShownOnTheWindow)
set_tests_properties(engine/draw/older_chip PROPERTIES ENVIRONMENT MESA_GLES_VERSION_OVERRIDE=2.0)
