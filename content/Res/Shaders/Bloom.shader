blend: none
testsDepth: false
_Intensity: 0.6
_Threshold: 0.75
_Reach: 0.007 0.012 0 0

// What is brighter than the threshold lights up what lies around it, in two rings.
vec3 Light(vec2 place) { return max(PictureAt(place).rgb - _Threshold, 0.0); }

vec4 Surface() {
  vec3 glow = Light(onTexture);
  for (int i = 0; i < 8; i++) {
    float angle = float(i) * 0.7854;
    vec2 way = vec2(cos(angle), sin(angle)) * _Reach.xy;
    glow += Light(onTexture + way) * 0.6 + Light(onTexture + way * 2.2) * 0.3;
  }
  return vec4(Picture().rgb + glow * _Intensity / (1.0 - _Threshold + 0.01) * 0.12, 1.0);
}
