# Pilots, what they wear, and what of a mobile lies before its pilot. One source makes several pictures: rules of
# style say which of its layers show.
set(avatars src/assets/avatars)
set(him -p ${CMAKE_SOURCE_DIR}/${avatars}/pilot_male.svg)  # lends heads, arms and legs to what he wears
set(her -p ${CMAKE_SOURCE_DIR}/${avatars}/pilot_female.svg)

file(GLOB items CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${avatars}/items/*.svg)
foreach(source ${items})
  cmake_path(GET source STEM item)
  if(item MATCHES "^head_")
    draw(${avatars}/items/${item}.png ${source} ${him} -s "#aperture{display:none}")
    draw(${avatars}/items_female/${item}.png ${source} ${her} -s "#aperture{display:none}")
  elseif(item MATCHES "^back_")
    draw(${avatars}/items/${item}.png ${source} -s "#front{display:none}")
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${source})
    file(STRINGS ${source} front REGEX "id=\"front\"")
    if(front)
      draw(${avatars}/items_back_front/${item}.png ${source} -s "#back{display:none}")
    endif()
  else()
    draw(${avatars}/items/${item}.png ${source} ${him})
  endif()
endforeach()
foreach(part aperture glass)
  draw(${avatars}/dome_glass_fg/head_astro_dome_${part}.png ${avatars}/items/head_astro_dome.svg ${him}
       -s "svg>g{display:none}svg>#${part}{display:inline}")
endforeach()

set(pilot ${avatars}/pilot_male.svg)
draw(${avatars}/items/head_default.png ${pilot} -s "#body,.fx{display:none}")
draw(${avatars}/items/body_default.png ${pilot} -s "#head,.fx{display:none}")
draw(${avatars}/pilot_base_female.png ${avatars}/pilot_female.svg -s "#body,.fx{display:none}")
foreach(gender male female)
  draw(${avatars}/pilot_head_no_brim_${gender}.png ${avatars}/pilot_${gender}.svg
       -s "#body,.fx,#brim{display:none}")
  foreach(face blink fury_ss hurt victory)
    draw(${avatars}/expressions/expr_${face}_${gender}.png ${avatars}/pilot_${gender}.svg
         -s "#body,.fx,#nape,#hair,#top,#idle{display:none}#${face}{display:inline}#head{filter:none}")
  endforeach()
endforeach()
foreach(face fury_ss hurt victory)
  draw(${avatars}/expressions/expr_${face}_fx.png ${pilot} -s "#body,#head{display:none}#fx_${face}{display:inline}")
endforeach()

set(chassis src/assets/vehicles/chassis)
set(cockpit "#back,#barrel,#light{display:none}#front{mask:url(#cover)}")
file(GLOB mobiles CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${chassis}/*.svg)
foreach(source ${mobiles})
  cmake_path(GET source STEM mobile)
  if(NOT mobile STREQUAL toy_soldier)
    draw(${chassis}/${mobile}_fg.png ${source} -s "${cockpit}")
  endif()
endforeach()
set(soldier ${chassis}/toy_soldier.svg)  # his barrel turns. The mask leaves out the columns below it
draw(${chassis}/toy_soldier_fg.png ${soldier} -s "${cockpit}#cover-right{display:none}")
draw(${chassis}/toy_soldier_chassis.png ${soldier} -s "#barrel{display:none}")
draw(${chassis}/toy_soldier_barrel.png ${soldier} -s "#back,#front,#light{display:none}"
     --left=-293.49 --top=-162.42 --page-width=88 --page-height=78)

# Every mobile with its default pilot, for screens that know of no outfit. The program is the game's own composer.
function(seat_default_pilots program)
  set(worn items/head_default items/body_default)
  list(TRANSFORM worn REPLACE "(.+)" "${CMAKE_BINARY_DIR}/src/assets/avatars/\\1.png")
  set(folder ${CMAKE_BINARY_DIR}/src/assets/vehicles)
  file(MAKE_DIRECTORY ${folder}/default_composed)
  foreach(source ${mobiles})
    cmake_path(GET source STEM mobile)
    set(png ${folder}/default_composed/${mobile}.png)
    list(APPEND pictures ${png})
    add_custom_command(OUTPUT ${png} COMMENT "Seating the pilot of ${mobile}" VERBATIM
      DEPENDS ${program} ${worn} ${folder}/chassis/${mobile}.png ${folder}/chassis/${mobile}_fg.png
      COMMAND ${program} ${png} ${mobile})
  endforeach()
  add_custom_target(default_pilots DEPENDS ${pictures})
  add_dependencies(resources default_pilots)
endfunction()
