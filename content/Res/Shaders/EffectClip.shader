like: Res/Shaders/Effect
_ClipRange0: 0 0 0 0

// An effect in a panel that scrolls. The range leads from the world to 0 and 1 at the panel's edges; without one,
// nothing is cut off.
vec4 Surface() {
  vec4 color = PictureAt(onTexture * _MainTex_ST.xy + _MainTex_ST.zw) * _TintColor.a;
  vec2 place = onGround.xy * _ClipRange0.zw + _ClipRange0.xy;
  bool inside = _ClipRange0.z == 0.0 || (place == clamp(place, 0.0, 1.0));
  return inside ? vec4(color.rgb * _TintColor.rgb * _ColorStrength, color.a) : vec4(0.0);
}
