// Lights a figure up when it is hit. Values: how strongly (0 to 1), then the light's red, green and blue.
// Around the figure the light spills over.

const float SPILL = 7.0;  // units

vec4 shown(vec2 at) {
  vec4 own = pixel(at);
  float strength = value(0);
  if (strength <= 0.0) return own;
  vec3 light = vec3(value(1), value(2), value(3));

  float around = 0.0;
  for (int i = 0; i < 12; ++i) {
    float angle = float(i) * 0.5235988;
    vec2 way = vec2(cos(angle), sin(angle)) / size;
    around += pixel(at + way * SPILL).a + pixel(at + way * SPILL * 0.45).a;
  }
  around = around / 24.0 * (1.0 - own.a);
  vec3 lit = mix(own.rgb, light * own.a, strength * 0.85);
  return vec4(lit + light * around * strength, own.a);
}
