# The gallery page is a part of the content.
target_compile_definitions(bench_kit PRIVATE CONTENT="${CMAKE_BINARY_DIR}/content")
add_dependencies(bench_kit content)
