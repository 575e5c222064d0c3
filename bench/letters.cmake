# What is said stands in a template of the content.
target_compile_definitions(bench_letters PRIVATE CONTENT="${CMAKE_BINARY_DIR}/content")
add_dependencies(bench_letters content)
