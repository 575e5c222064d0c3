blend: multiply
testsDepth: false
_DaytimeFactor: 0
_NightColor: 0.4 0.47 0.72 1

// The colour of the hour, from day (0) to night (1).
vec4 Surface() { return vec4(mix(vec3(1.0), _NightColor.rgb, _DaytimeFactor), 1.0); }
