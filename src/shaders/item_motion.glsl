// Cloth, wings and tails that never hang quite still. Value: how far they swing, in parts of the picture.
// What is near the middle, where they are fastened, stays.

vec4 shown(vec2 at) {
  vec2 from_middle = at - 0.5;
  float loose = smoothstep(0.04, 0.5, length(from_middle));
  float swing = sin(time * 3.4 - length(from_middle) * 7.0);
  float flutter = sin(time * 7.9 + at.y * 19.0) * 0.25;
  vec2 moved = vec2(swing * 0.6 + flutter, swing * from_middle.x * 2.2) * value(0) * loose;
  return pixel(at - moved);
}
