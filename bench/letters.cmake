# What is said stands in a template of the content.
add_dependencies(bench_letters content)
