_Step: 0

// A road of arrow heads that run along it, once for each width, `_Step` roads a second.
vec4 Surface() {
  float across = abs(onTexture.y - 0.5) * 2.0;
  float along = fract(onTexture.x - time * _Step + across * 0.45);
  float head = smoothstep(0.0, 0.12, along) * (1.0 - smoothstep(0.42, 0.54, along));
  float band = 1.0 - smoothstep(0.8, 1.0, across);
  return shade * band * mix(0.28, 1.0, head);
}
