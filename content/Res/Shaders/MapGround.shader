blend: none
testsDepth: false
_Tones: texture

// The ground of the whole world, as its terrain says: lakes, woods and rocks between the lands that can be held.
float Edge(float share, float at) { return smoothstep(at - 0.03, at + 0.03, share); }
float Line(float share, float at, float width) { return 1.0 - smoothstep(width, width + 0.02, abs(share - at)); }

vec4 Surface() {
  vec3 tones = texture2D(_Tones, onGround.xz / 64.0).rgb;
  vec3 fine = texture2D(_Tones, onGround.zx / 23.0).rgb;
  vec3 wild = texture2D(mainTexture, onTexture).rgb + (fine.r - 0.5) * 0.35;
  const vec3 ink = vec3(0.227, 0.165, 0.118);
  vec3 color = mix(vec3(0.675, 0.765, 0.42), vec3(0.61, 0.71, 0.35), Edge(tones.r, 0.47));
  color = mix(color, vec3(0.55, 0.655, 0.3), Edge(tones.r, 0.63));
  vec3 stone = mix(vec3(0.8, 0.75, 0.6), vec3(0.74, 0.68, 0.53), Edge(fine.r, 0.5));
  color = mix(color, stone, Edge(wild.b, 0.42));
  vec3 shade = mix(vec3(0.475, 0.6, 0.275), vec3(0.42, 0.545, 0.25), Edge(fine.r, 0.5));
  color = mix(color, shade, Edge(wild.g, 0.42));
  vec3 water = mix(vec3(0.45, 0.68, 0.66), vec3(0.2, 0.46, 0.48), smoothstep(0.5, 0.95, wild.r));
  color = mix(color, vec3(0.93, 0.855, 0.68), Edge(wild.r, 0.36));
  color = mix(color, water, Edge(wild.r, 0.5));
  color = mix(color, ink, Line(wild.r, 0.5, 0.012) * 0.85);
  color = mix(color, vec3(0.75, 0.86, 0.82), Line(wild.r, 0.66, 0.01) * 0.45);
  // Where lands meet.
  vec2 corner = abs(fract(onGround.xz * 0.5 + 0.5) - 0.5) * 2.0;
  float cross = max((1.0 - smoothstep(0.018, 0.034, corner.x)) * (1.0 - smoothstep(0.13, 0.15, corner.y)),
                    (1.0 - smoothstep(0.018, 0.034, corner.y)) * (1.0 - smoothstep(0.13, 0.15, corner.x)));
  return vec4(mix(color, ink, cross * 0.35 * (1.0 - Edge(wild.r, 0.5))), 1.0);
}
