/*
 * Builds the programs that draw on the glass and keeps them by name, in one set without cutting
 * sides and one with them. begin_frame comes first, since its numbers place every corner; cut
 * chooses the set for the calls after it; then a use method makes a program current and sets its
 * uniforms. Programs are compiled when first asked for, or earlier through prepare. A shader that
 * is missing or doesn't compile is replaced by one that shows the picture unchanged.
 */
#include "engine/canvas/programs.h"

#include "engine/core/files.h"

namespace engine::inside {

namespace {

constexpr std::string_view FOLDER = "src/shaders/", ENDING = ".glsl";

// A picture's smaller copies serve half a step later than usual, so that figures stay crisp from afar.
constexpr const char* HEAD = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2D;
const float CRISP = -0.5;
)";

// Each corner is a bit nearer than the one before. So what is solid can be painted first, and hides what
// would be painted below it.
constexpr const char* PLACED = R"(
uniform vec3 glass;
vec4 on_glass(vec2 at) {
  float depth = 1.0 - 2.0 * float(gl_VertexID + 1) / (glass.z + 1.0);
  return vec4(at.x * 2.0 / glass.x - 1.0, 1.0 - at.y * 2.0 / glass.y, depth, 1);
}
)";

// Whole pictures are added after the scaling: 16384 with whole at 3 and room 1 gives 3.5, which
// the 16 bits of on_sheet couldn't hold.
constexpr const char* PLAIN_CORNER = R"(
layout(location = 0) in vec2 corner;
layout(location = 1) in vec2 on_sheet;
layout(location = 2) in vec4 colour;
layout(location = 4) in vec2 whole;
uniform vec2 room;
out vec2 place;
out vec4 tint;
void main() {
  gl_Position = on_glass(corner);
  place = on_sheet / 32768.0 * room + whole;
  tint = colour;
}
)";

constexpr const char* PLAIN_PIXEL = R"(
uniform sampler2D sheet;
in vec2 place;
in vec4 tint;
out vec4 seen;
void main() { seen = texture(sheet, place, CRISP) * tint; }
)";

// Box 0 means a picture from a sheet, so pictures and boxes can share one draw. Other boxes have
// eight texels each, 128 boxes to a row: box 130 starts at texel 16 of row 1. Their place is
// stretched over the margin too: for a width of 100 and a margin of 10 it runs from -10 to 110.
constexpr const char* BOXED_CORNER = R"(
layout(location = 0) in vec2 corner;
layout(location = 1) in vec2 on_sheet;
layout(location = 2) in vec4 colour;
layout(location = 3) in uint box;
uniform vec2 room;
uniform sampler2D boxes;
out vec2 place;  // on a sheet, or on the box from its upper left corner
out vec4 tint;
flat out vec4 size, reach, corners, border, top, bottom, border_colour, shadow;
void main() {
  gl_Position = on_glass(corner);
  place = on_sheet / 32768.0;
  tint = colour;
  size = reach = corners = border = top = bottom = border_colour = shadow = vec4(0);
  if (box == 0u) {
    place *= room;
    return;
  }
  ivec2 at = ivec2(int(box % 128u) * 8, int(box / 128u));
  size = texelFetch(boxes, at, 0);
  reach = texelFetch(boxes, at + ivec2(1, 0), 0);
  corners = texelFetch(boxes, at + ivec2(2, 0), 0);
  border = texelFetch(boxes, at + ivec2(3, 0), 0);
  top = texelFetch(boxes, at + ivec2(4, 0), 0);
  bottom = texelFetch(boxes, at + ivec2(5, 0), 0);
  border_colour = texelFetch(boxes, at + ivec2(6, 0), 0);
  shadow = texelFetch(boxes, at + ivec2(7, 0), 0);
  place = mix(vec2(-reach.x), size.xy + reach.x, place);
}
)";

// A gradient over many pixels has too few shades for them: each pixel rounds differently, and no bands show.
constexpr const char* FILLED = R"(
vec4 filled(vec4 top, vec4 bottom, float fold, float lower) {
  vec4 colour = mix(top, bottom, fold > 0.0 ? smoothstep(fold - 0.07, fold + 0.07, lower) : lower);
  float rounds = fract(dot(gl_FragCoord.xy, vec2(0.7548777, 0.5698403))) - 0.5;
  if (top != bottom) colour.rgb += rounds / 255.0 * colour.a;
  return colour;
}
)";

// Reads the same texels as the boxed corner, so their order must agree. `lower` is 0 at the box's
// upper side and 1 at its lower one: with height 100 and margin 10, the middle is (0.5 * 120 - 10)
// / 100 = 0.5. It's linear, so working it out at the corners is enough.
constexpr const char* INSIDE_CORNER = R"(
layout(location = 0) in vec2 corner;
layout(location = 1) in vec2 on_box;
layout(location = 2) in vec4 colour;
layout(location = 3) in uint box;
uniform sampler2D boxes;
out float lower;
flat out float fold;
flat out vec4 tint, top, bottom;
void main() {
  gl_Position = on_glass(corner);
  ivec2 at = ivec2(int(box % 128u) * 8, int(box / 128u));
  float height = texelFetch(boxes, at, 0).y;
  vec4 reach = texelFetch(boxes, at + ivec2(1, 0), 0);
  lower = (on_box.y / 32768.0 * (height + 2.0 * reach.x) - reach.x) / height;
  fold = reach.z;
  top = texelFetch(boxes, at + ivec2(4, 0), 0);
  bottom = texelFetch(boxes, at + ivec2(5, 0), 0);
  tint = colour;
}
)";

// Knows no edge, border or shadow, so it suits only those parts of a box that are plain filling.
constexpr const char* INSIDE_PIXEL = R"(
in float lower;
flat in float fold;
flat in vec4 tint, top, bottom;
out vec4 seen;
void main() { seen = filled(top, bottom, fold, lower) * tint; }
)";

// A soft edge is one device pixel wide, measured by how the place changes from pixel to pixel: the change of
// the distance itself jumps where the nearest side changes, and would leave specks there.
constexpr const char* BOXED_PIXEL = R"(
uniform sampler2D sheet;
in vec2 place;
in vec4 tint;
flat in vec4 size, reach, corners, border, top, bottom, border_colour, shadow;
out vec4 seen;

float radius_at(vec2 from_centre) {
  vec2 left_right = from_centre.y < 0.0 ? corners.xy : corners.wz;
  return from_centre.x < 0.0 ? left_right.x : left_right.y;
}

float distance_to(vec2 from_centre, float radius) {
  vec2 beyond = abs(from_centre) - size.xy * 0.5 + radius;
  return min(max(beyond.x, beyond.y), 0.0) + length(max(beyond, 0.0)) - radius;
}

void main() {
  vec2 right = dFdx(place), down = dFdy(place);
  if (size.x == 0.0) {
    seen = texture(sheet, place) * tint;
    return;
  }
  vec2 from_centre = place - size.xy * 0.5;
  vec2 pixel = vec2(length(vec2(right.x, down.x)), length(vec2(right.y, down.y)));
  float radius = radius_at(from_centre);
  vec2 beyond = abs(from_centre) - size.xy * 0.5 + radius;
  vec2 way = beyond.x > beyond.y ? vec2(1, 0) : vec2(0, 1);
  if (beyond.x > 0.0 && beyond.y > 0.0) way = normalize(beyond);
  float covered = clamp(0.5 - distance_to(from_centre, radius) / dot(way, pixel), 0.0, 1.0);

  vec4 colour = filled(top, bottom, reach.z, clamp(place.y / size.y, 0.0, 1.0));
  if (border != vec4(0)) {
    // A side without a border has its inner edge out of sight.
    vec2 width = vec2(from_centre.x < 0.0 ? border.x : border.z, from_centre.y < 0.0 ? border.y : border.w);
    vec2 inwards = mix(width, -2.0 * pixel, vec2(lessThanEqual(width, vec2(0))));
    vec2 inner_radius = max(radius - inwards, 0.0);
    vec2 past = abs(from_centre) - size.xy * 0.5 + inwards;
    vec2 round = past + inner_radius;
    float inner = max(past.x / pixel.x, past.y / pixel.y);
    if (round.x > 0.0 && round.y > 0.0 && inner_radius.x > 0.0 && inner_radius.y > 0.0) {
      vec2 scaled = round / inner_radius;
      float far = length(scaled);
      inner = (far - 1.0) * far / length(scaled / inner_radius * pixel);
    }
    colour = mix(border_colour, colour, clamp(0.5 - inner, 0.0, 1.0));
  }
  seen = colour * covered;

  if (shadow.a > 0.0) {
    vec2 from_shadow = from_centre - size.zw;
    float soft = max(reach.y, length(pixel) * 0.5);
    float far = distance_to(from_shadow, max(radius_at(from_shadow), reach.y * 0.5));
    seen += shadow * (1.0 - smoothstep(-soft, soft, far)) * (1.0 - covered);
  }
  seen *= tint;
}
)";

// Stands before a shader's body, which has to define shown() and may call pixel() and value(0) to
// value(7). Unless the picture repeats, pixel() is clear outside it and half covered right at its
// edge, fading over one device pixel; the clamp to half a texel keeps filtering from reaching
// across the sides. The #line at the end makes faults count from the body's own first line.
constexpr const char* SHADER_FRAME = R"(
uniform sampler2D sheet;
uniform vec2 size;
uniform float time;
uniform vec4 values[2];
uniform bool repeats;
in vec2 place;
in vec4 tint;
out vec4 seen;
float value(int i) { return values[i / 4][i % 4]; }
vec2 device_pixel;
vec4 pixel(vec2 at) {
  if (repeats) return texture(sheet, at);
  vec2 half_texel = 0.5 / vec2(textureSize(sheet, 0));
  vec2 inside = clamp(0.5 - (abs(at - 0.5) - 0.5) / device_pixel, 0.0, 1.0);
  return texture(sheet, clamp(at, half_texel, 1.0 - half_texel), CRISP) * inside.x * inside.y;
}
vec4 shown(vec2 at);
void main() {
  device_pixel = max(fwidth(place), vec2(1e-6));
  seen = shown(place) * tint;
}
#line 1
)";

constexpr const char* UNCHANGED = "vec4 shown(vec2 at) { return pixel(at); }";

// Around a program that paints within a turned part. Its edge is as soft as a shape's.
constexpr const char* BEFORE_SIDES = "#define main uncut\n";
// The renamed main runs first, then its `seen` is multiplied by how deep the pixel lies within the
// sides. On a side it's 0.5, and from half a pixel inwards it's 1. So each pixel shader must call
// its output `seen`.
constexpr const char* SIDES = R"(
#undef main
uniform vec3 sides[8];
void main() {
  uncut();
  float depth = 1.0;
  for (int i = 0; i < 8; ++i) depth = min(depth, dot(vec3(gl_FragCoord.xy, 1), sides[i]) + 0.5);
  seen *= max(depth, 0.0);
}
)";

// Returns the shader even when it's faulty: linking then fails, and `fault` says why.
GLuint compiled(GLenum kind, const std::string& source, std::string& fault) {
  const GLuint shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint fine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
  if (fine) return shader;
  char log[500] = {};
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  fault = log;
  return shader;
}

GLuint linked(const std::string& corner, const std::string& pixel, std::string& fault) {
  const GLuint program = glCreateProgram();
  for (const auto& [kind, before, source] :
       {std::tuple(GL_VERTEX_SHADER, PLACED, &corner), {GL_FRAGMENT_SHADER, FILLED, &pixel}}) {
    // HEAD has to be first, for #version may have nothing before it.
    const GLuint shader = compiled(GLenum(kind), std::string(HEAD) + before + *source, fault);
    glAttachShader(program, shader);
    // Only marks it; the shader lives as long as the program it's attached to.
    glDeleteShader(shader);
  }
  glLinkProgram(program);
  GLint fine = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &fine);
  if (fine) return program;
  glDeleteProgram(program);
  return 0;
}

}  // namespace

// The sources count only at the first call for a name within a set; later calls get the program
// already made.
Programs::Program& Programs::program(std::string_view name, std::string_view corner, std::string_view pixel) {
  auto& programs = _programs[_cuts];
  const auto known = programs.find(name);
  if (known != programs.end()) return known->second;
  Program& it = programs[std::string(name)];
  const auto link = [&](std::string_view corner, std::string_view pixel, std::string& fault) {
    std::string whole(pixel);
    if (_cuts) whole = BEFORE_SIDES + whole + SIDES;
    return linked(std::string(corner), whole, fault);
  };
  std::string fault;
  it.name = link(corner, pixel, fault);
  if (!it.name) {
    log_line("The shader " + std::string(name) + " doesn't compile: " + fault);
    // Kept under the same name, so a faulty shader is compiled and logged once in each set, not in
    // every frame.
    it.name = link(PLAIN_CORNER, std::string(SHADER_FRAME) + UNCHANGED, fault);
  }
  // A uniform that a program lacks gets -1, which OpenGL ignores when it's set. That's why use()
  // can treat all programs alike.
  it.glass = glGetUniformLocation(it.name, "glass");
  it.room = glGetUniformLocation(it.name, "room");
  it.size = glGetUniformLocation(it.name, "size");
  it.time = glGetUniformLocation(it.name, "time");
  it.values = glGetUniformLocation(it.name, "values");
  it.repeats = glGetUniformLocation(it.name, "repeats");
  it.sides = glGetUniformLocation(it.name, "sides");
  // glUniform works on the current program, so this one has to be made current. `sheet` isn't set
  // and stays at unit 0.
  glUseProgram(it.name);
  glUniform1i(glGetUniformLocation(it.name, "boxes"), BOXES_UNIT);
  return it;
}

void Programs::begin_frame(Vec glass, size_t corners) {
  // The count must cover all corners of the frame: with 3, the depths are 0.5, 0 and -0.5, while
  // corners beyond the count would leave the range and be clipped.
  _glass = {glass.x, glass.y, float(corners)};
}

void Programs::use(const Program& program, Vec room) {
  // Uniforms belong to their program, so glass and sides are sent again at each change.
  glUseProgram(program.name);
  glUniform3fv(program.glass, 1, _glass.data());
  glUniform2f(program.room, room.x, room.y);
  if (_cuts) glUniform3fv(program.sides, GLsizei(_sides.size()), _sides[0].data());
}

// The shader counts from the glass's lower edge.
void Programs::cut(std::span<const Clip::Side> sides, float height) {
  _cuts = !sides.empty();
  _sides.fill({0, 0, 1});  // cuts nothing
  for (size_t i = 0; i < sides.size(); ++i) {
    const auto& [inwards, from] = sides[i];
    // With y counted from below, a side facing down at 100 on a glass 600 high becomes (0, -1,
    // 500): 0 at 500 from below, and growing downwards.
    _sides[i] = {inwards.x, -inwards.y, inwards.y * height - from};
  }
}

void Programs::use_inside() {
  use(program("inside", INSIDE_CORNER, INSIDE_PIXEL), 1);
}
void Programs::use_boxed(Vec room) {
  use(program("boxed", BOXED_CORNER, BOXED_PIXEL), room);
}
void Programs::use_plain(Vec room) {
  use(program("plain", PLAIN_CORNER, PLAIN_PIXEL), room);
}

const Programs::Program& Programs::shader(std::string_view name) {
  // Looked up before the file is read, so that happens once for each set. The built-in programs
  // are in the same map, so a shader's file can't be called plain, boxed or inside.
  const auto known = _programs[_cuts].find(name);
  if (known != _programs[_cuts].end()) return known->second;
  const std::string path = std::string(FOLDER).append(name).append(ENDING);
  std::string body;
  if (_resources.read(path, body) != READ) {
    log_line("There is no shader " + path);
    body = UNCHANGED;
  }
  return program(name, PLAIN_CORNER, SHADER_FRAME + body);
}

void Programs::prepare(std::string_view path) {
  if (!path.starts_with(FOLDER) || !path.ends_with(ENDING)) return;
  path.remove_prefix(FOLDER.size());
  path.remove_suffix(ENDING.size());
  // Prepares it for the set chosen by the last cut(); the other set compiles its own at first use.
  shader(path);
}

void Programs::use(const Batch& batch, Seconds time) {
  const Program& program = shader(batch.shader);
  use(program, 1);
  glUniform2f(program.size, batch.size.x, batch.size.y);
  // Starts again every hour, since a large float would be too coarse for smooth movement: 7250
  // seconds become 50. A movement is seamless there only when its period divides 3600.
  glUniform1f(program.time, float(std::fmod(time, 3600)));
  glUniform4fv(program.values, 2, batch.values.data());
  glUniform1i(program.repeats, batch.repeats);
}

}  // namespace engine::inside
