_Noise: texture
_DissolveCut: 0
_EdgeSize: 0.156
_EdgeColor: 1 1 1 1

// A figure that takes shape out of light, as the cut falls from one to nothing.
vec4 Surface() {
  vec4 color = Picture();
  float left = texture2D(_Noise, onTexture).r - _DissolveCut * 1.01;
  if (_DissolveCut <= 0.0) return color;
  if (left <= 0.0) return vec4(0.0);
  return vec4(mix(_EdgeColor.rgb * color.a, color.rgb, smoothstep(0.0, _EdgeSize, left)), color.a);
}
