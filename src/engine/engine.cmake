# The layer under the game: first what needs neither window nor sound, then the rest.
find_package(PkgConfig REQUIRED)
foreach(library sdl2 egl glesv2 freetype2 harfbuzz libutf8proc fmt libpng libjpeg sndfile openssl
                polyclipping)
  pkg_check_modules(${library} REQUIRED IMPORTED_TARGET ${library})
endforeach()

room(engine/core LIBRARIES PkgConfig::fmt PkgConfig::libutf8proc PkgConfig::libpng PkgConfig::libjpeg
                           PkgConfig::polyclipping PkgConfig::openssl Threads::Threads)
room(engine LIBRARIES PkgConfig::sdl2 PkgConfig::egl PkgConfig::glesv2 PkgConfig::freetype2 PkgConfig::harfbuzz
                      PkgConfig::sndfile)

# Beast takes minutes to compile under the tests' checks, and half of one without optimising.
set_source_files_properties(src/engine/net/wires.cpp PROPERTIES
  COMPILE_OPTIONS $<$<NOT:$<CONFIG:Release>>:-O0> SKIP_PRECOMPILE_HEADERS ON)
