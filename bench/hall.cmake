add_dependencies(bench_hall content)
