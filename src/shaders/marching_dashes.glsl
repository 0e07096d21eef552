// Dashes that march along a line. Values: how many of the line's widths a dash takes with the gap after it, and how
// many dashes pass in a second.

const float FILLED = 0.6;

vec4 shown(vec2 at) {
  float length = max(value(0), 0.5), place = fract(at.x / length - time * value(1));
  float soft = device_pixel.x / length;
  return pixel(at) * smoothstep(0.0, soft, place) * (1.0 - smoothstep(FILLED, FILLED + soft, place));
}
