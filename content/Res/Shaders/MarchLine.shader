_Step: 0
_Gone: 0

// A road of arrow heads, one for each width. They have gone on by `_Gone` of their length, along the road or, with
// a negative `_Step`, back along it.
vec4 Surface() {
  float across = abs(onTexture.y - 0.5) * 2.0;
  float along = fract(onTexture.x - _Gone + across * 0.45 * sign(_Step));
  float head = smoothstep(0.0, 0.12, along) * (1.0 - smoothstep(0.42, 0.54, along));
  float band = 1.0 - smoothstep(0.8, 1.0, across);
  return shade * band * mix(0.28, 1.0, head);
}
