blend: add
testsDepth: false
