_Grounds: texture

// Crests of small waves that run ashore over the painted sea.
vec4 Surface() {
  float away = texture2D(mainTexture, onTexture).r > 0.3 ? 0.0 : texture2D(_Grounds, onTexture).b * 4.0;
  float crest = fract(away * 0.62 + time * 0.16);
  float broken = sin(onGround.x * 1.7 + sin(onGround.z * 1.3) * 2.0) * sin(onGround.z * 2.1 + time * 0.35);
  float line = smoothstep(0.0, 0.05, crest) * (1.0 - smoothstep(0.05, 0.13, crest)) * smoothstep(0.15, 0.5, broken);
  float alpha = line * 0.65 * smoothstep(0.5, 0.75, away) * (1.0 - smoothstep(2.6, 3.8, away));
  return vec4(0.95, 0.97, 0.92, 1.0) * alpha;
}
