// A pilot's soul, and the wings that carry it. Values: 1 for the wings.

const vec3 CYAN = vec3(0.22, 0.74, 0.97), GOLD = vec3(1.0, 0.82, 0.32), CREAM = vec3(1.0, 0.96, 0.84);
const float RIM = 2.2;  // texels

vec3 feathers(float light) {
  if (light < 0.44) return mix(vec3(0.76, 0.48, 0.1), GOLD, light / 0.44);
  if (light < 0.7) return mix(GOLD, CREAM, (light - 0.44) / 0.26);
  return mix(CREAM, vec3(1.0), (light - 0.7) / 0.3);
}

vec4 ghost(vec2 at, vec4 own, vec3 colour, float light) {
  vec3 spirit = mix(CYAN, mix(vec3(1.0), CREAM, at.y), light);
  vec3 lit = mix(colour, spirit, 0.42) + 0.1 * (1.0 - at.y);
  float around = 0.0;
  for (int i = 0; i < 8; ++i) {
    float angle = float(i) * 0.7853982;
    around = max(around, pixel(at + vec2(cos(angle), sin(angle)) * RIM / vec2(textureSize(sheet, 0))).a);
  }
  float rim = 0.78 * around * (1.0 - own.a);
  vec4 whole = vec4(min(lit, vec3(1.0)) * own.a + mix(GOLD, CYAN, at.y) * rim, own.a + rim);
  return whole * (1.0 - 0.48 * smoothstep(0.8, 1.0, at.y));
}

vec4 shown(vec2 at) {
  vec4 own = pixel(at);
  vec3 colour = own.rgb / max(own.a, 0.001);
  float light = dot(colour, vec3(0.3, 0.59, 0.11));
  if (value(0) > 0.5) return vec4(feathers(light) * own.a, own.a);
  return ghost(at, own, colour, light);
}
