#include "vehicles/weapon_mouth.h"

Vec weapon_mouth(MobileId mobile) {
  static constexpr Vec FIXED_MUZZLE_460_BY_ID[] = {
      {362.5, 201.6},  // toy_soldier, with its barrel level
      {369, 178},      // toy_engineer
      {378, 142},      // time_traveler
      {359, 170},      // noir_detective
      {371, 167},      // cosmic_goalie
      {368, 188},      // energy_monk
      {366, 208},      // light_dancer
      {369, 145},      // sky_diver
      {371, 141},      // plant_biologist
      {355, 141},      // shadow_hunter
  };
  static_assert(std::size(FIXED_MUZZLE_460_BY_ID) == MobileId::COUNT);
  return FIXED_MUZZLE_460_BY_ID[mobile.index()];
}
