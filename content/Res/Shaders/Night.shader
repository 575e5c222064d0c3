blend: multiply
testsDepth: false
