_LeftButtom: 0 0 0 0
_LeftUp: 0 0 0 0
_RightButtom: 0 0 0 0
_RightUp: 0 0 0 0

// A land's border, a quarter of the block at a time. Each corner says which piece it has: the outer corner (red),
// the inner corner (green), the upright edge (blue), the level edge (alpha).
float Band(float distance) {
  float line = 1.0 - smoothstep(0.05, 0.07, distance);
  return max(line, 0.45 * (1.0 - smoothstep(0.0, 0.3, distance)));
}

vec4 Surface() {
  vec4 low = onTexture.x < 0.5 ? _LeftButtom : _RightButtom;
  vec4 high = onTexture.x < 0.5 ? _LeftUp : _RightUp;
  vec4 piece = onTexture.y < 0.5 ? low : high;
  vec2 edge = 0.5 - abs(onTexture - 0.5);
  const float bend = 0.16;
  float outer = edge.x < bend && edge.y < bend ? bend - length(bend - edge) : min(edge.x, edge.y);
  float border = dot(piece, vec4(Band(outer), Band(length(edge)), Band(edge.x), Band(edge.y)));
  float inside = piece.r > 0.5 ? smoothstep(-0.01, 0.0, outer) : 1.0;
  return shade * inside * (0.12 + 0.88 * border);
}
