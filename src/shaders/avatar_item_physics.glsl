// What pilots wear moves: wings beat, cloth waves, engines hover, plumes nod. Legendary things shine too.
// Values: how it moves (1 to 4, in that order; 0: not at all), how fast, the largest swing in radians, the size of
// its waves, the point about which it moves (two), how strongly it shines, and whether the picture is the whole
// pilot, whose face and feet stay still.

vec2 turned(vec2 way, float angle) {
  vec2 units = way * size;
  float c = cos(angle), s = sin(angle);
  return vec2(c * units.x - s * units.y, s * units.x + c * units.y) / size;
}

vec2 wing_flap(vec2 way, float beat, float swing, float wave) {
  float side = clamp(way.x / 0.14, -1.0, 1.0);
  float flutter = sin(time * value(1) * 2.0 - length(way) * 14.0) * wave * smoothstep(0.1, 0.6, length(way));
  return turned(way, side * swing * (beat - 0.3) * 0.6) + vec2(0.0, flutter * 0.5);
}

vec2 cloth_wave(vec2 way, float wave, bool whole_pilot) {
  float loose = smoothstep(0.02, 0.4, max(-way.x, way.y));
  if (whole_pilot) loose = smoothstep(0.0, 0.2, way.y) * (1.0 - smoothstep(0.2, 0.4, way.y)) * 0.4;
  float phase = time * value(1) + (way.x - way.y) * 13.0;
  return way + vec2(sin(phase) * 0.6, sin(phase + 1.0)) * wave * loose;
}

vec2 hover_pulse(vec2 way, float beat, float swing, float wave) {
  return turned(way, sin(time * value(1) * 0.5) * swing * 0.5) * (1.0 - wave * beat) + vec2(0.0, wave * beat * 0.7);
}

vec2 plume_wave(vec2 way, float wave) {
  float above = -way.y - 0.1, behind = -way.x - 0.14, loose = smoothstep(0.0, 0.24, max(above, behind));
  return way + vec2(sin(time * value(1) + way.y * 9.0), sin(time * value(1) * 1.3 - way.x * 9.0) * 0.4) * wave * loose;
}

vec4 shown(vec2 at) {
  int mode = int(value(0) + 0.5);
  float beat = sin(time * value(1)), swing = value(2), wave = value(3);
  vec2 pivot = vec2(value(4), value(5)), way = at - pivot;
  if (mode == 1) way = wing_flap(way, beat, swing, wave);
  if (mode == 2) way = cloth_wave(way, wave, value(7) > 0.5);
  if (mode == 3) way = hover_pulse(way, beat, swing, wave);
  if (mode == 4) way = plume_wave(way, wave);
  vec4 own = pixel(pivot + way);

  // A band of light passes over it now and then. Outlines stay dark.
  float glint = abs(fract(at.x * 0.5 + at.y * 0.25 - time * 0.18) - 0.5);
  float light = value(6) * 0.35 * (1.0 - smoothstep(0.01, 0.045, glint));
  return vec4(min(own.rgb * (1.0 + light) + own.rgb * own.rgb * light, vec3(own.a)), own.a);
}
