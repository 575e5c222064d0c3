blend: normal

// Arrow heads that run along a way. The second place tells how long it is and how fast they run.
vec4 Surface() {
  float across = abs(onTexture.x - 0.5) * 2.0, along = onTexture.y * max(onSecondTexture.x, 0.01);
  float step = fract(along / 0.62 - time * onSecondTexture.y + across * 0.55);
  float head = smoothstep(0.12, 0.2, step) * (1.0 - smoothstep(0.42, 0.5, step)) * (1.0 - smoothstep(0.16, 0.2, across));
  float ink = smoothstep(0.02, 0.1, step) * (1.0 - smoothstep(0.52, 0.6, step)) * (1.0 - smoothstep(0.22, 0.26, across));
  return vec4(mix(vec3(0.227, 0.165, 0.118) * shade.a, shade.rgb * vec3(1.0, 0.96, 0.84), head), shade.a) * ink * 0.9;
}
