# The gallery page is a part of the content.
add_dependencies(bench_kit content)
