add_dependencies(bench_crowd content)
