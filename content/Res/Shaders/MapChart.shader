testsDepth: false
_Paper: 1

// Old paper over the ground.
vec4 Surface() { return vec4(0.95, 0.88, 0.7, 1.0) * 0.38 * _Paper; }
