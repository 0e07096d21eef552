# Pictures are kept as SVG sources. The build draws src/assets/…/NAME.svg to build/src/assets/…/NAME.png, in the
# size that the source's first element names, each only when it changed. Typefaces come from Debian's packages.
set(resources)

function(resource output)
  list(APPEND resources ${CMAKE_BINARY_DIR}/${output})
  set(resources ${resources} PARENT_SCOPE)
  cmake_path(GET output PARENT_PATH folder)
  file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/${folder})
endfunction()

# draw(PNG SOURCE [options of tools/art/draw])
function(draw png source)
  resource(${png})
  set(resources ${resources} PARENT_SCOPE)
  set(pilots ${ARGN})
  list(FILTER pilots INCLUDE REGEX "\\.svg$")
  set(tools ${CMAKE_SOURCE_DIR}/tools/art)
  add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/${png} COMMENT "Drawing ${png}" VERBATIM
    DEPENDS ${CMAKE_SOURCE_DIR}/${source} ${pilots} ${tools}/draw ${tools}/kit.svg.part
    COMMAND ${tools}/draw ${CMAKE_SOURCE_DIR}/${source} ${CMAKE_BINARY_DIR}/${png} ${ARGN})
endfunction()

function(draw_smooth png source)
  resource(${png})
  set(resources ${resources} PARENT_SCOPE)
  set(tools ${CMAKE_SOURCE_DIR}/tools/art)
  add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/${png} COMMENT "Drawing ${png}" VERBATIM
    DEPENDS ${CMAKE_SOURCE_DIR}/${source} ${tools}/draw ${tools}/draw_smooth ${tools}/kit.svg.part
    COMMAND ${tools}/draw_smooth ${CMAKE_SOURCE_DIR}/${source} ${CMAKE_BINARY_DIR}/${png})
endfunction()

file(GLOB_RECURSE pictures CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} src/assets/*.svg)
list(FILTER pictures EXCLUDE REGEX "avatars/(items/|pilot)")
foreach(picture ${pictures})
  string(REGEX REPLACE "\\.svg$" ".png" png ${picture})
  if(picture MATCHES "/(bg|terrain)_[^/]*$")  # worlds fill the glass, larger than they are
    draw_smooth(${png} ${picture})
  else()
    draw(${png} ${picture})
  endif()
endforeach()
include(cmake/pilots.cmake)

# Explosions: sixteen frames each, painted in two seconds.
foreach(kind fire electric laser impact)
  resource(src/assets/vfx/explosion_${kind}_sheet.png)
  list(APPEND explosions ${CMAKE_BINARY_DIR}/src/assets/vfx/explosion_${kind}_sheet.png)
endforeach()
add_custom_command(OUTPUT ${explosions} COMMENT "Painting the explosions" VERBATIM
  DEPENDS ${CMAKE_SOURCE_DIR}/tools/art/effects/explosions.py
  COMMAND /usr/bin/python3 ${CMAKE_SOURCE_DIR}/tools/art/effects/explosions.py ${CMAKE_BINARY_DIR}/src/assets/vfx)

# Wrecks: each mobile without its lights, burnt, and its embers. The soldier's barrel hangs by itself, and cracks less.
set(wrecks src/assets/vehicles/wrecks)
function(burn name source rules cracks)
  set(hull ${wrecks}/${name}.png)
  set(embers ${wrecks}/${name}_embers.png)
  resource(${hull})
  resource(${embers})
  set(resources ${resources} PARENT_SCOPE)
  set(tools ${CMAKE_SOURCE_DIR}/tools/art)
  set(whole ${CMAKE_BINARY_DIR}/${hull}.whole.png)
  add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/${hull} ${CMAKE_BINARY_DIR}/${embers} COMMENT "Burning ${name}" VERBATIM
    DEPENDS ${CMAKE_SOURCE_DIR}/${source} ${tools}/effects/wrecks.py ${tools}/draw ${tools}/kit.svg.part
    COMMAND ${tools}/draw ${CMAKE_SOURCE_DIR}/${source} ${whole} -s "#light{display:none}${rules}" ${ARGN}
    COMMAND /usr/bin/python3 ${tools}/effects/wrecks.py ${whole} ${CMAKE_BINARY_DIR}/${hull} ${CMAKE_BINARY_DIR}/${embers} ${cracks}
    COMMAND ${CMAKE_COMMAND} -E rm ${whole})
endfunction()
foreach(source ${mobiles})
  cmake_path(GET source STEM mobile)
  burn(${mobile} ${source} "#barrel{display:none}" 1)
endforeach()
burn(toy_soldier_barrel ${soldier} "#back,#front{display:none}" 0.42 ${barrel})

foreach(face
    /usr/share/fonts/opentype/dosis/Dosis-Bold.otf
    /usr/share/fonts/truetype/dejavu/DejaVuSans-Bold.ttf
    /usr/share/fonts/truetype/noto/NotoColorEmoji.ttf)
  cmake_path(GET face FILENAME name)
  resource(src/assets/fonts/${name})
  add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/src/assets/fonts/${name} DEPENDS ${face}
    COMMAND ${CMAKE_COMMAND} -E copy ${face} ${CMAKE_BINARY_DIR}/src/assets/fonts/${name} VERBATIM)
endforeach()

file(GLOB shaders CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} src/shaders/*.glsl)
foreach(shader ${shaders})
  resource(${shader})
  add_custom_command(OUTPUT ${CMAKE_BINARY_DIR}/${shader} DEPENDS ${shader}
    COMMAND ${CMAKE_COMMAND} -E copy ${CMAKE_SOURCE_DIR}/${shader} ${CMAKE_BINARY_DIR}/${shader} VERBATIM)
endforeach()

add_custom_target(resources ALL DEPENDS ${resources})
