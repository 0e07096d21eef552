/*
 * Turns a JSON map file into a MapData, or into nothing plus a logged complaint. load_map makes a
 * path of the name, turns down one outside the folder, reads and parses the file, then hands it to
 * validate_and_format, which gives up at the first fault that makes a map unusable. The x of
 * terrain points and objects is widened on the way in, so callers mustn't scale it again. Accepted
 * maps stay in _maps; the list of ids is kept apart and comes from probing numbered files.
 */
#include "world/rules/map_loader.h"

#include "world/rules/themes.h"

namespace {

constexpr double MAP_HORIZONTAL_SCALE = 2.15;  // files are written in a narrower world
constexpr double ANY = 1e9;
constexpr const char* FOLDER = "MAPAS/";

void complain(const std::string& what) {
  log_line("MapLoader Erro: " + what);
}

// An id such as mapa_01 becomes MAPAS/mapa_01.json. A name with a slash passes unchanged and is
// left for in_folder to judge.
std::string path_of(const std::string& map) {
  if (map.find('/') != map.npos) return map;
  return FOLDER + map + (map.ends_with(".json") ? "" : ".json");
}
// No second slash may follow the folder's own, so MAPAS/../x.json is refused as well as a path
// that begins elsewhere.
bool in_folder(const std::string& path) {
  return path.starts_with(FOLDER) && path.find('/', std::string_view(FOLDER).size()) == path.npos;
}

// RGB, RGBA, RRGGBB or RRGGBBAA, with or without a #.
std::optional<Colour> read_colour(std::string text) {
  if (text.starts_with('#')) text.erase(0, 1);
  if (text.size() == 3 || text.size() == 4) {
    // Short forms double each digit: f80 becomes ff8800, and gets its alpha below.
    std::string twice;
    for (const char digit : text) twice.append(2, digit);
    text = twice;
  }
  if (text.size() == 6) text += "ff";
  // This has to come before stoul, which throws on text without digits and would stop quietly at
  // the first character that isn't hexadecimal.
  if (text.size() != 8 || text.find_first_not_of("0123456789abcdefABCDEF") != text.npos) return {};
  const unsigned long value = std::stoul(text, nullptr, 16);
  // The upper 24 bits are the colour and the lowest byte its opacity: 80 at the end is 128 / 255,
  // about 0.5.
  return Colour(Colour(value >> 8), (value & 255) / 255.0);
}

// A missing colour takes the text of the one before, an invalid one what that became.
struct ColourChain {
  const Record& file;
  std::string text;
  Colour colour;

  // The text is kept even when it can't be read, while the colour then stays. After border_color
  // #f00, a missing rim_color is red again, and an unreadable mist_color leaves red too.
  Colour next(const char* key) {
    text = file.text(key, text.c_str());
    return colour = read_colour(text).value_or(colour);
  }
};

// An id or name may be written as a number in the file; it's turned into text here, since MapData
// holds strings.
std::string as_text(const Record& file, const char* key) {
  if (file.kind(key) != Record::NUMBER) return file.text(key);
  return format_text("{}", file.number(key, 0, -ANY, ANY));
}

// One bad point rejects the whole list, as a gap would change the ground's shape. An empty list
// passes.
std::optional<std::vector<Vec>> read_points(const Record& file, const std::string& path) {
  if (file.kind("terrain_points") != Record::LIST) {
    complain("'terrain_points' nao eh do tipo Array no mapa " + path + ".");
    return {};
  }
  std::vector<Vec> points;
  for (const Record& point : file.list("terrain_points")) {
    const std::vector<Record> place = point.list(nullptr, 2);
    if (place.size() < 2 || place[0].kind(nullptr) != Record::NUMBER ||
        place[1].kind(nullptr) != Record::NUMBER) {
      // Each earlier point has been added by now, so the size is the index of the bad one, counted
      // from 0.
      complain(format_text(
          "Ponto no indice {} do mapa {} eh invalido (deve ser um array [x, y]).", points.size(), path));
      return {};
    }
    // The limits are in the file's own units, because x is widened only afterwards: 100 becomes
    // 215, while y stays as it is.
    const auto number = [](const Record& it) { return it.number(nullptr, 0, -REACH / 4, REACH / 4); };
    points.emplace_back(number(place[0]) * MAP_HORIZONTAL_SCALE, number(place[1]));
  }
  return points;
}

// What nothing reads yet, with x in world pixels too.
std::string widened(Record it) {
  if (it.kind(nullptr) == Record::RECORD)
    for (const char* x : {"x", "pos_x"})
      if (it.has(x)) it.set(x, it.number(x, 0, -ANY, ANY) * MAP_HORIZONTAL_SCALE);
  const std::vector<Record> values = it.list();
  // Something with fewer than two values isn't a place in list form and is written back as it
  // stands. Otherwise the first value is taken for x and the rest are copied, so [100, 50] gets
  // 215 and keeps its 50.
  if (values.size() < 2) return it.written();
  std::string list = format_text("[{}", values[0].number(nullptr, 0, -ANY, ANY) * MAP_HORIZONTAL_SCALE);
  for (size_t i = 1; i < values.size(); ++i) list += "," + values[i].written();
  return list + "]";
}
Record read_others(const Record& file) {
  Record others;
  others.set("weather_profile", file.text("weather_profile", "THOR_SOLAR"));
  for (const char* key : {"obstacles", "platforms", "floating_platforms", "spawn_points"}) {
    if (file.kind(key) != Record::LIST) continue;
    std::string list;
    for (const Record& it : file.list(key)) list += (list.empty() ? "" : ",") + widened(it);
    // The list is put together as text and parsed again. The result is used without a check, so
    // what widened returns must be valid JSON; an empty list gives [].
    others.set(key, *Record::read("[" + list + "]"));
  }
  return others;
}

// On failure the colour keeps its earlier value, but the caller drops the map anyway.
bool read_solid(
    const Record& file, const char* key, const char* of_what, const std::string& path, Colour& colour) {
  const std::string text = file.text(key);
  const std::optional<Colour> read = read_colour(text);
  if (!read)
    complain(format_text("Cor de {} '{}' nao eh um formato HTML/Hex valido em {}.", of_what, text, path));
  colour = read.value_or(colour);
  return read.has_value();
}

// Stops at the first fault, so a file gets one complaint at a time. A key of the wrong kind is
// reported in the same words as a missing one.
bool has_all_keys(const Record& file, const std::string& path) {
  constexpr std::pair<const char*, Record::Kind> KEYS[] = {
      {"id", Record::NOTHING},  // of any kind, as is the name
      {"name", Record::NOTHING},
      {"gravity", Record::NUMBER},
      {"wind_max", Record::NUMBER},
      {"terrain_color", Record::TEXT},
      {"bg_color", Record::TEXT},
      {"terrain_points", Record::NOTHING},  // which has an error of its own
  };
  for (const auto& [key, kind] : KEYS)
    if (!file.has(key) || (kind != Record::NOTHING && file.kind(key) != kind)) {
      complain(format_text("Chave obrigatoria '{}' ausente no mapa {}.", key, path));
      return false;
    }
  return true;
}

}  // namespace

std::optional<MapData> MapLoader::validate_and_format(const Record& file, const std::string& path) {
  // Comes first because the reads below count on these keys being there and of the right kind.
  if (!has_all_keys(file, path)) return {};
  MapData map = {
      .id = as_text(file, "id"),
      .name = as_text(file, "name"),
      .theme = file.text("theme", "default"),
      .bg_texture = file.text("bg_texture"),
      .terrain_texture = file.text("terrain_texture"),
      .border_texture = file.text("border_texture"),
      .bgm_track = file.text("bgm_track"),
      .arch_thickness_px = file.number("arch_thickness_px", 210, 200, 240),
      .bastion_thickness_px = file.number("bastion_thickness_px", 386, 340, 410),
      .sculpt_seed = file.number("sculpt_seed", 1.1, -1000, 1000),
      .gravity = file.number("gravity", 0, -ANY, ANY),
      .wind_max = file.number("wind_max", 0, -ANY, ANY),
      .others = read_others(file),
  };
  ColourChain edge = {file, "#4ade80", 0x4ade80}, light = {file, "#ffe88e", 0xffe88e};
  // The order of these calls matters, as each passes its colour on to the next. The light chain is
  // separate, so a border colour doesn't reach the rays.
  map.border_color = edge.next("border_color");
  map.rim_color = edge.next("rim_color");
  map.mist_color = edge.next("mist_color");
  map.ray_color = light.next("ray_color");
  map.particle_color = light.next("particle_color");
  // The theme supplies the default, so map.theme must have been filled in before.
  map.has_sky_clouds = file.flag("has_sky_clouds", find_theme(map.theme).has_sky_clouds());
  for (const std::string& key : file.texts("surface_props"))
    if (!trimmed(key).empty()) map.surface_props.push_back(trimmed(key));

  // Gravity of 0 or less only earns a warning and the map is still used, whereas a negative wind
  // below rejects it. A wind of 0 is allowed.
  if (map.gravity <= 0)
    log_line(format_text(
        "MapLoader Aviso: Gravidade do mapa {} eh menor ou igual a zero (Valor: {:.6f})", path, map.gravity));
  if (map.wind_max < 0) {
    complain(format_text("Vento maximo invalido no mapa {}: {:.6f}", path, map.wind_max));
    return {};
  }
  if (!read_solid(file, "terrain_color", "terreno", path, map.terrain_color) ||
      !read_solid(file, "bg_color", "fundo", path, map.bg_color))
    return {};
  std::optional<std::vector<Vec>> points = read_points(file, path);
  if (!points) return {};
  map.terrain_points = std::move(*points);
  return map;
}

const MapData* MapLoader::load_map(const std::string& map) {
  const std::string path = path_of(map);
  // The key is the full path, so mapa_01 and MAPAS/mapa_01.json share one entry.
  if (const auto known = _maps.find(path); known != _maps.end()) return &known->second;
  log_line("MapLoader: Tentando carregar mapa de: " + path);
  std::string content;
  // A path outside the folder counts as missing without the disk being touched.
  const Found found = in_folder(path) ? _resources.read(path, content) : MISSING;
  if (found != READ) {
    complain(
        (found == MISSING ? "Arquivo de mapa nao encontrado no caminho: " : "Falha ao abrir o arquivo ") +
        path);
    return nullptr;
  }
  const std::optional<Record> file = Record::read(content);
  if (!file) {
    const auto [line, reason] = Record::fault_in(content);
    complain(format_text("Falha de sintaxe JSON em {}. Linha {}: {}", path, line, reason));
    return nullptr;
  }
  // Valid JSON may still be a list or a bare number, which has no keys to check.
  if (file->kind(nullptr) != Record::RECORD) {
    complain("O conteudo do JSON em " + path + " nao eh um Dicionario.");
    return nullptr;
  }
  std::optional<MapData> data = validate_and_format(*file, path);
  if (!data) return nullptr;
  log_line(format_text(
      "MapLoader Sucesso: Mapa '{}' carregado e validado com {} pontos de terreno (escala X {:.2f}x).",
      data->name,
      data->terrain_points.size(),
      MAP_HORIZONTAL_SCALE));
  // A std::map doesn't move its entries when it grows, so pointers handed out earlier stay valid.
  // Failures return before this and leave no entry.
  return &_maps.emplace(path, std::move(*data)).first->second;
}

std::string MapLoader::get_map_name(const std::string& map) {
  const MapData* const data = load_map(map);
  return data ? data->name : map;
}

const std::vector<std::string>& MapLoader::get_available_map_files() {
  if (!_available.empty()) return _available;
  for (int number = 1; number < 100; ++number) {
    const std::string id = format_text("mapa_{:02}", number);
    std::string content;
    // Only a missing file ends the count. One that exists but can't be read keeps its number, and
    // since nothing is parsed here, a listed map may still fail in load_map.
    if (_resources.read(path_of(id), content) == MISSING) break;
    _available.push_back(id);
  }
  return _available;
}
