blend: none
testsDepth: false
_Grounds: texture
_Paint: texture
_Bend: texture
_Lands: 67 63 33.5 33.5

// The island as a carved board in the sea. The textures tell how far inside the land, a wood and a field each place
// lies, and a rock and a road; the last channel is a tone, and on the sea a quarter of the way to the coast. `_Paint` is
// how the brush went. `_Lands` is how many lands they cover, and where in them the city's middle is.
#ifdef WORLD
float Units(float share) { return share * 4.0 - 2.0; }
#else
float Units(float share) {
  float v = share * 2.0 - 1.0;
  return v * (0.6 + 3.4 * v * v);
}
#endif
float Edge(float units) { return smoothstep(-0.035, 0.035, units); }
float Line(float units, float width) { return 1.0 - smoothstep(width, width + 0.035, abs(units)); }

vec4 Surface() {
#ifdef WORLD
  // One texel to a land, so the edges are bent here; the textures begin again after so many lands.
  vec3 bend = texture2D(_Bend, onGround.xz / 64.0).rgb;
  vec2 lands = onGround.xz * 0.5 - 0.5;
  vec2 place = (onGround.xz * 0.5 + (bend.xy - 0.5) * 1.3) / _Lands.xy;
#else
  vec2 place = onTexture, lands = place * _Lands.xy - _Lands.zw;
#endif
  vec3 shape = texture2D(mainTexture, place).rgb, other = texture2D(_Grounds, place).rgb;
  const vec3 ink = vec3(0.227, 0.165, 0.118);
  vec3 color;
#ifndef INLAND
#ifdef OPEN_SEA
  const float coast = -4.0, above = -4.0;
#else
  float coast = Units(shape.r);
#endif
  if (coast < 0.0) {
#ifdef WORLD
    float away = coast > -0.7 ? -coast : other.b * 5.0 - 1.0;
#else
    float away = coast > -0.5 ? -coast : other.b * 4.0;
#endif
    vec2 swell = lands * vec2(0.17, 0.3);
    float shine = texture2D(_Paint, swell).g - 0.5;
    color = mix(vec3(0.47, 0.77, 0.72), vec3(0.14, 0.42, 0.49), smoothstep(0.0, 3.6, away + shine * 1.4));
    color *= 1.0 + shine * 0.3;
    // Lines along the coast, as on old maps.
    vec3 far = abs(vec3(away) - vec3(0.95, 1.7, 2.6));
    float lines = dot(1.0 - smoothstep(vec3(0.015), vec3(0.06, 0.085, 0.12), far), vec3(0.5, 0.38, 0.26));
    color = mix(color, vec3(0.75, 0.86, 0.82), lines);
    // And marks for waves on the open sea.
    vec2 wave = lands * vec2(0.62, 0.8);
    vec2 cell = floor(wave);
    wave = fract(wave) - 0.5 + 0.2 * sin(cell.yx * vec2(4.1, 2.7));
    float mark = (1.0 - smoothstep(0.02, 0.035, abs(wave.y - 0.05 * cos(wave.x * 22.0)))) *
                 (1.0 - smoothstep(0.26, 0.29, abs(wave.x)));
    mark *= step(0.35, fract(sin(cell.x * 12.9 + cell.y * 78.2) * 43.7));
    color = mix(color, vec3(0.75, 0.86, 0.82), mark * 0.16 * smoothstep(2.9, 3.6, away));
    // The board's side shows below the near coasts.
#ifndef OPEN_SEA
    float above = Units(texture2D(mainTexture, place + vec2(0.0, 0.42 / 2.0 / _Lands.y)).r);
#endif
    float side = Edge(above);
    color = mix(color, mix(vec3(0.33, 0.2, 0.115), vec3(0.54, 0.353, 0.204), smoothstep(0.0, 0.4, above)), side);
    color = mix(color, vec3(0.93, 0.96, 0.9), Line(above + 0.06, 0.035) * (1.0 - side) * 0.8);
    color = mix(color, ink, Line(coast, 0.03) * 0.9);
#ifdef WORLD
    // A road over water is a bridge.
    float bridge = Units(other.g) + 0.1;
    vec3 plank = mix(vec3(0.54, 0.353, 0.204), vec3(0.75, 0.54, 0.33), step(0.16, fract((lands.x + lands.y) * 4.0)));
    color = mix(color, plank, Edge(bridge));
    color = mix(color, ink, Line(bridge, 0.03) * 0.9);
#endif
    return vec4(color, 1.0);
  }
#endif
  vec2 units = lands * 2.0;
  float wood = Units(shape.g), field = Units(shape.b), rock = Units(other.r), road = Units(other.g);
#ifdef WORLD
  float tone = bend.b;
#else
  float tone = other.b;
#endif
  vec3 paint = texture2D(_Paint, units * 0.25).rgb;
  color = mix(vec3(0.7, 0.8, 0.4), vec3(0.53, 0.67, 0.28), smoothstep(0.36, 0.66, tone + (paint.r - 0.5) * 0.2));
  vec3 stone = mix(vec3(0.8, 0.75, 0.6), vec3(0.74, 0.68, 0.53), smoothstep(0.4, 0.62, tone));
  float stony = Edge(rock + (tone + paint.r - 1.0) * 1.2);
  color = mix(color, stone, stony);
  vec3 shade = mix(vec3(0.475, 0.6, 0.275), vec3(0.42, 0.545, 0.25), smoothstep(0.4, 0.62, tone));
  color = mix(color, shade, smoothstep(-0.3, 0.3, wood + (paint.r - 0.5) * 0.8));
  float furrow = smoothstep(0.35, 0.5, abs(fract((units.x * 0.35 + units.y) * 2.2) - 0.5) * 2.0);
  vec3 crop = mix(vec3(0.865, 0.735, 0.43), vec3(0.8, 0.655, 0.35), furrow);
  float sown = Edge(field - 0.12);
  color = mix(color, crop, sown);
  color = mix(color, ink, Line(field - 0.12, 0.01) * 0.3);
  vec3 path = mix(vec3(0.85, 0.765, 0.585), vec3(0.8, 0.7, 0.51), smoothstep(0.4, 0.62, tone));
  float trodden = Edge(road + 0.1 + (paint.r - 0.5) * 0.3);
  color = mix(color, path, trodden);
  color *= 0.72 + 0.56 * mix(paint.r, paint.g, max(stony, max(sown, trodden)));
  color = mix(color, ink, paint.b * 0.3);  // where lands meet
#ifndef INLAND
  color = mix(vec3(0.93, 0.855, 0.68), color, Edge(coast - 0.3 - (tone - 0.5) * 0.5));
  color = mix(color, ink, Line(coast, 0.03) * 0.9);
#endif
  return vec4(color, 1.0);
}
