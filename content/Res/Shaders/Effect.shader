_TintColor: 1 1 1 1
_ColorStrength: 1
_MainTex_ST: 1 1 0 0

// Effects: a tint that may be brighter than white, and a texture that may flow.
vec4 Surface() {
  vec4 color = PictureAt(onTexture * _MainTex_ST.xy + _MainTex_ST.zw) * _TintColor.a;
  return vec4(color.rgb * _TintColor.rgb * _ColorStrength, color.a);
}
