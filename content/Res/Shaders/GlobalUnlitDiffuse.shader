_MaskTex: texture
_DayColor: 1 1 1 1
_NightColor: 0.36 0.42 0.62 1
_LightColor: 1 0.78 0.36 1
_RoofColor: 1 1 1 1
_FlagColor: 1 1 1 1
_DaytimeFactor: 0

// Buildings by day and by night. The mask tells where they shine (red), and where roofs (green) and flags (blue)
// take a colour of their own. A sprite that has no mask is given its own texture instead.
vec4 Surface() {
  vec4 color = Picture();
  vec3 mask = texture2D(_MaskTex, onTexture).rgb;
  if (mask == texture2D(mainTexture, onTexture).rgb) mask = vec3(0.0);
  color.rgb *= mix(vec3(1.0), _RoofColor.rgb, mask.g) * mix(vec3(1.0), _FlagColor.rgb, mask.b);
  vec3 night = color.rgb * _NightColor.rgb + _LightColor.rgb * mask.r * color.a;
  color.rgb = mix(color.rgb * _DayColor.rgb, night, _DaytimeFactor);
  return color;
}
