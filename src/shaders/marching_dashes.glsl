// Dashes that march along a line. Values: how many line widths a dash with its gap takes, and how many pass in a
// second.

vec4 shown(vec2 at) {
  float length = max(value(0), 0.5), place = fract(at.x / length - time * value(1));
  float soft = 0.06, dash = smoothstep(0.0, soft, place) * smoothstep(0.62, 0.62 - soft, place);
  return pixel(at) * dash;
}
