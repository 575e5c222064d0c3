# The window's events are the library's own.
pkg_check_modules(window REQUIRED sdl2)
target_include_directories(test_engine_program SYSTEM PRIVATE ${window_INCLUDE_DIRS})
target_link_libraries(test_engine_program ${window_LINK_LIBRARIES})
