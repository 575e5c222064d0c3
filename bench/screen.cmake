target_compile_definitions(bench_screen PRIVATE CONTENT="${CMAKE_BINARY_DIR}/content")
add_dependencies(bench_screen content)
