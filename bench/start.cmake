add_dependencies(bench_start content)
