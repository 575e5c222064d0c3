testsDepth: false

// Old paper over the ground, with lines along the server's blocks: 480 by 300.
float Line(float place, float every, float width) {
  return 1.0 - smoothstep(width, width + 0.6, abs(fract(place / every + 0.5) - 0.5) * every);
}

vec4 Surface() {
  vec2 place = onGround.xz;
  float line = max(Line(place.x, 480.0, 0.5), Line(place.y, 300.0, 0.5));
  float dots = step(0.5, fract((place.x + place.y) / 8.0));
  vec4 paper = vec4(0.95, 0.88, 0.7, 1.0) * 0.38;
  return mix(paper, vec4(0.227, 0.165, 0.118, 1.0), line * dots * 0.45);
}
