# The effects that nobody has recorded are made by the game's own synthesisers. Where a file is missing, the game
# makes the sound while it runs.
function(synthesise_effects program)
  set(folder ${CMAKE_BINARY_DIR}/src/assets/audio)
  file(MAKE_DIRECTORY ${folder})
  file(GLOB recorded CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src/assets/audio src/assets/audio/*.wav)
  foreach(effect shoot explosion thor tick heal teleport click bungee victory wind_change pilot_soul_ascend bgm_battle)
    set(wav ${folder}/${effect}.wav)
    if(${effect}.wav IN_LIST recorded)
      file(REMOVE ${wav})  # which would be heard instead
      continue()
    endif()
    list(APPEND sounds ${wav})
    add_custom_command(OUTPUT ${wav} COMMENT "Synthesising ${effect}" VERBATIM
      DEPENDS ${program} COMMAND ${program} ${wav})
  endforeach()
  add_custom_target(effects DEPENDS ${sounds})
  add_dependencies(resources effects)
endfunction()
