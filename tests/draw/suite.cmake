# The window's events are the library's own.
pkg_check_modules(window REQUIRED sdl2)
target_include_directories(test_draw SYSTEM PRIVATE ${window_INCLUDE_DIRS})
target_link_libraries(test_draw ${window_LINK_LIBRARIES})
