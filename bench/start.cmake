target_compile_definitions(bench_start PRIVATE CONTENT="${CMAKE_BINARY_DIR}/content")
add_dependencies(bench_start content)
