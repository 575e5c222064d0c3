testsDepth: false
_Wide: 1

// The band along the edge of a territory. The place tells how far the edges are: both ways, or, below -1, from the
// corner that the border goes round.
vec4 Surface() {
  const float bend = 0.3;
  vec2 over = bend - onTexture;
  float edge = bend - length(max(over, 0.0)) - min(max(over.x, over.y), 0.0);
  if (onTexture.x < -1.0) edge = length(vec2(-onTexture.x - 2.0, onTexture.y));
  // From far away the band gets wider, so that it can be seen between woods and fields.
  edge /= _Wide;
  float line = smoothstep(0.02, 0.045, edge) - smoothstep(0.125, 0.15, edge);
  float ink = smoothstep(0.0, 0.02, edge) - smoothstep(0.15, 0.185, edge);
  float glow = 0.42 * (1.0 - smoothstep(0.1, 0.62, edge)) * smoothstep(0.0, 0.03, edge);
  if (all(lessThan(abs(onTexture - 1.0), vec2(0.0001)))) return shade;
  vec4 color = shade * max(line, glow);
  // An ink line on both sides keeps it clear on any ground.
  return mix(color, vec4(0.227, 0.165, 0.118, 1.0) * shade.a, (ink - line) * 0.6);
}
