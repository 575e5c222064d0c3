target_compile_definitions(bench_island PRIVATE CONTENT="${CMAKE_BINARY_DIR}/content")
add_dependencies(bench_island content)
