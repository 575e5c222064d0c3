blend: normal

// Arrow heads that run along a way. The second place tells how long it is and how fast they run.
vec4 Surface() {
  float across = abs(onTexture.x - 0.5) * 2.0, along = onTexture.y * max(onSecondTexture.x, 0.01);
  float step = fract(along / 0.8 - time * onSecondTexture.y + across * 0.3);
  float head = smoothstep(0.1, 0.2, step) * (1.0 - smoothstep(0.5, 0.6, step)) * (1.0 - smoothstep(0.3, 0.36, across));
  float ink = smoothstep(0.04, 0.14, step) * (1.0 - smoothstep(0.56, 0.66, step)) * (1.0 - smoothstep(0.38, 0.44, across));
  return vec4(mix(vec3(0.227, 0.165, 0.118) * shade.a, shade.rgb, head), shade.a) * ink;
}
