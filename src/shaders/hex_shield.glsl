// A dome of light made of hexagonal cells. A gleam runs up over it, and its rim shines. Value: how strongly
// it lights up, having been hit (0 to 1).

const vec3 LIGHT = vec3(0.22, 0.78, 1.0);

// From 0 in the middle of a cell to 1 on its border.
float cell(vec2 at) {
  vec2 grid = vec2(1.0, 1.7320508);
  vec2 one = mod(at, grid) - grid * 0.5, other = mod(at - grid * 0.5, grid) - grid * 0.5;
  vec2 nearest = abs(dot(one, one) < dot(other, other) ? one : other);
  return max(nearest.x, dot(nearest, vec2(0.5, 0.8660254))) * 2.0;
}

vec4 shown(vec2 at) {
  vec2 from_centre = at * 2.0 - 1.0;
  float far = length(from_centre);
  float soft = 3.0 / size.x;
  float inside = 1.0 - smoothstep(1.0 - soft, 1.0, far);
  float halo = exp(-max(far - 1.0, 0.0) * 26.0) * (1.0 - inside) * 0.45 * (1.0 - smoothstep(1.1, 1.25, far));

  vec2 bulged = from_centre / sqrt(max(1.0 - 0.55 * far * far, 0.1));
  float border = smoothstep(0.80, 0.97, cell(bulged * 4.0));
  float above = fract(time * 0.45) * 3.2 - 2.1 + at.y;  // of the gleam's middle
  float gleam = exp(-above * above * 22.0);
  float rim = pow(min(far, 1.0), 7.0);
  float breath = 0.9 + 0.1 * sin(time * 3.0);
  float hit = value(0);

  float cells = border * (0.22 + 0.5 * gleam + 0.3 * rim + 0.6 * hit);
  float light = inside * (0.10 + rim * 0.75 + cells + gleam * 0.10 + 0.22 * hit) * breath;
  vec3 colour = mix(LIGHT, vec3(1), clamp(rim * 0.45 * inside + border * gleam * 0.5, 0.0, 1.0));
  return vec4(colour * (light + halo), light * 0.55);
}
