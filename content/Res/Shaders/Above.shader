testsDepth: false
