like: Lit
twoSided: true
_Noise: texture
_CapTex: texture
_CapIntensity: 0
_CapCutOff: 0.4
_CapRotate: 0
_CapColor: 1 1 1 1
_BorderPow: 5
_BorderColor: 0 0 0 0
_EdgeSize: 0.15
_EdgeColor: 1 1 1 1
_DissolveCut: 0
_MaxLOD: 300

// Heroes: a gleam that turns over them, light along their outline, and dissolving with a glowing edge. Slow
// devices do without the first two.
vec4 Surface() {
  vec4 color = Picture();
  if (_MaxLOD >= 200.0) {
    float angle = radians(_CapRotate);
    vec2 place = mat2(cos(angle), sin(angle), -sin(angle), cos(angle)) * side.xy * 0.5 + 0.5;
    float gleam = max(texture2D(_CapTex, place).r - _CapCutOff, 0.0) * _CapIntensity;
    color.rgb += _CapColor.rgb * gleam;
    color.rgb += _BorderColor.rgb * pow(1.0 - clamp(side.z, 0.0, 1.0), max(_BorderPow, 0.1));
  }
  float left = texture2D(_Noise, onTexture).r - _DissolveCut;
  if (_DissolveCut > 0.0 && left <= 0.0) discard;
  if (_DissolveCut > 0.0) color.rgb = mix(_EdgeColor.rgb, color.rgb, smoothstep(0.0, max(_EdgeSize, 0.001), left));
  return color;
}
