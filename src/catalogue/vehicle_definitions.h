#pragma once

#include "catalogue/id.h"

// The mobiles and their weapons: all numbers that make one differ from another.

enum class DamageType : uint8_t { EXPLOSION, LASER, ELECTRIC, IMPACT };
enum class ArmorCategory : uint8_t { MECHANICAL, SHIELD, BIONIC };  // the last heals by itself
// Where the weapons travel. A hybrid's first one flies, the others burrow.
enum class FiringDomain : uint8_t { AERIAL, SUBTERRANEAN, HYBRID };
enum class AnimType : uint8_t { WHEELS, FLOAT, ORGANIC };
enum class WeaponType : uint8_t { SHOT1 = 1, SHOT2, SS };

// clang-format off
// Most fly a plain arc, and the name only says how the garage draws it.
enum class TrajStyle : uint8_t {
  ARC_CLEAN, ARC_TWIN, ARC_SALVO, CHRONO_PAUSE, GRAVITY_WELL, ORBITAL_BEAM, BOUNCE_1, BOUNCE_2, HELIX_WAVE,
  HELIX_CROSS, PRISM_SPLIT, WIND_BOOMERANG, WIND_DOUBLE, WIND_VORTEX, SUB_SHALLOW, SUB_DEEP, SUB_ERUPTION,
};

// Each weapon has one of its own: what the shot looks like, and what it does besides exploding. How many
// projectiles it has and how often they bounce stands in ballistics/fire_pattern.cpp; whom it pulls, delays or
// robs of life, in projectiles/rules/impact.cpp.
enum class ShotEffect : uint8_t {
  SPRING_BULLET, HEAVY_SHELL, MISSILE_BARRAGE,
  DRILL_SHELL, SUB_MOLE_DRILL, SUB_SEISMIC_TORPEDO,
  VORTEX, CHRONO_GEARS, BLACK_HOLE,
  SMOKE_SHOT, TOMMY_BURST, CASE_CLOSED,
  COSMIC_BALL, COSMIC_BOUNCE, COSMIC_PORTAL,
  CHI_ORB, CHI_HEAL, ELYSAR_STRIKE,
  LASER_BEAM, PRISM_SPLIT, PRISM_BLAST,
  WIND_BOOMERANG, WIND_DOUBLE, WIND_VORTEX,
  THORN_SEED, SUB_CARNIVORE_ROOT, SUB_QUEEN_ERUPTION,
  SHADOW_BOLT, SUB_SHADOW_DIVE, SUB_ABYSS_ECLIPSE,
};
// clang-format on

struct WeaponDefinition {
  const char* weapon_name;
  double damage;         // of the whole shot, about: fire_pattern.cpp shares it out
  int projectile_count;  // as the garage tells it
  bool is_subterranean;
  DamageType damage_type;
  double radius;  // of the explosion, and so of its crater
  double wind;    // how much of it the shot feels
  int delay;
  ShotEffect effect;
  TrajStyle traj_style;
  Colour color;
  const char* traj_badge;
  const char* weapon_desc;
  const char* diagram_caption = "";
};

struct AngleLimits {  // in degrees; upwards is below 0
  double min, max;
  bool operator==(const AngleLimits&) const = default;
};

struct MobileDefinition {
  const char* id;
  const char* name;
  const char* short_name;  // where there's little room: "Soldado"
  const char* role_subtitle;
  ArmorCategory category;
  FiringDomain firing_domain;
  int difficulty_stars;  // 1 to 3
  AnimType anim_style;
  const char* exclusive_map;
  double health, max_shield;
  double shield_regen, hp_regen;  // a turn
  double fuel;
  AngleLimits aerial_angles;
  double gravity_factor;
  double scale;  // of its picture
  const char* desc;
  std::array<WeaponDefinition, 3> weapons;

  const WeaponDefinition& weapon(WeaponType type) const { return weapons[int(type) - 1]; }
};

inline constexpr std::string_view MOBILE_IDS[] = {  // in the order in which screens show them
    "toy_soldier",
    "toy_engineer",
    "time_traveler",
    "noir_detective",
    "cosmic_goalie",
    "energy_monk",
    "light_dancer",
    "sky_diver",
    "plant_biologist",
    "shadow_hunter"};
extern const std::array<MobileDefinition, std::size(MOBILE_IDS)> MOBILES;
using MobileId = Id<MOBILE_IDS, MOBILES>;

namespace VehicleDefinitions {

// Texts of saves, rooms and peers, also those of mobiles that have another name today.
std::optional<MobileId> find_vehicle(const std::string& text);
MobileId resolve_vehicle_id(const std::string& text, MobileId otherwise = "toy_soldier");

AngleLimits get_weapon_angle_limits(MobileId, WeaponType, bool force_aerial = false);
double get_armor_multiplier(ArmorCategory, DamageType);
double get_subterranean_lift_factor(TrajStyle);

// The force gauge has four bars.
inline constexpr double MAX_FORCE = 1060;
double bars_to_force(double bars, double max_force = MAX_FORCE);
double force_to_bars(double force, double max_force = MAX_FORCE);

}  // namespace VehicleDefinitions
