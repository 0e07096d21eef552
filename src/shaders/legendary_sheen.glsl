// A golden band of light passes over a picture, from its upper left to its lower right, about once a second.

const float SWEEPS = 0.988, WIDTH = 0.2;
const vec4 LIGHT = vec4(1.0, 0.91, 0.42, 0.82);

vec4 shown(vec2 at) {
  vec4 own = pixel(at);
  float away = abs((at.x + at.y * 0.55) * 0.64 - fract(time * SWEEPS));
  float band = (1.0 - smoothstep(0.0, WIDTH, away)) * LIGHT.a * step(0.08, own.a);
  return vec4(mix(own.rgb, LIGHT.rgb * own.a, band), own.a);
}
