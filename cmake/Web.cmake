# The browser build (-DWEB=ON, with emscripten's toolchain): the same source with its own build of the third-party libraries. They are
# compiled from Debian's sources, which tools/web/setup.sh puts into WEB_SDK, and have the same target names as on the desktop.
enable_language(C)
set(WEB_SDK "$ENV{WEB_SDK}" CACHE PATH "The folder in which tools/web/setup.sh has stored the third-party sources")
set(WEB_OPTIMIZE "-Os" CACHE STRING "How the compiler optimizes for browsers")
# Compiles twelve files as one, in a third of the time. Rebuilds are slower, but development happens on the desktop. Files whose local names
# clash with those of other files are compiled alone.
set(CMAKE_UNITY_BUILD ON)
set(CMAKE_UNITY_BUILD_BATCH_SIZE 12)
file(GLOB_RECURSE alone src/events/LevelOfTheDay.cpp src/leveldrawing/Tools.cpp src/engine/draw/Atlas.cpp
     src/match3/levelfiles/LevelTextChange.cpp src/ui/people/*.cpp)
set_source_files_properties(${alone} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
add_compile_options(-fwasm-exceptions)
add_link_options(-fwasm-exceptions)
# Reduces the code for std::function by a third. This changes its binary layout, which is safe because no prebuilt library
# receives one.
add_compile_definitions(_LIBCPP_ABI_OPTIMIZED_FUNCTION)
set(CMAKE_CXX_FLAGS_RELEASE "${WEB_OPTIMIZE}")
set(CMAKE_C_FLAGS_RELEASE "${WEB_OPTIMIZE}")
foreach(package libsdl2 freetype harfbuzz lz4 zlib imgui fmtlib libstb)
  file(GLOB folder ${WEB_SDK}/src/${package}-[0-9]*)
  list(GET folder 0 ${package})
endforeach()

function(web_library name headers alias)
  add_library(${name} STATIC ${ARGN})
  target_include_directories(${name} SYSTEM PUBLIC ${headers})
  target_compile_options(${name} PRIVATE -w)
  set_target_properties(${name} PROPERTIES UNITY_BUILD OFF)
  add_library(${alias} ALIAS ${name})
endfunction()

# SDL and FreeType are built without their configure scripts, from the files that a browser needs.
set(parts)
foreach(part . atomic audio audio/disk audio/dummy audio/emscripten cpuinfo dynapi events file filesystem/emscripten haptic haptic/dummy
             joystick joystick/emscripten joystick/virtual libm loadso/dlopen locale locale/emscripten misc misc/emscripten power power/emscripten
             render render/opengles2 render/software sensor sensor/dummy stdlib thread thread/generic timer timer/unix
             video video/dummy video/emscripten video/yuv2rgb)
  list(APPEND parts ${libsdl2}/src/${part}/*.c)
endforeach()
file(GLOB parts ${parts})
web_library(SDL2 ${libsdl2}/include PkgConfig::SDL ${parts})

file(GLOB parts ${zlib}/*.c)
web_library(z ${zlib} ZLIB::ZLIB ${parts})
target_compile_definitions(z PRIVATE HAVE_UNISTD_H)

set(parts)
foreach(part autofit/autofit base/ftbase base/ftbbox base/ftbitmap base/ftdebug base/ftglyph base/ftinit base/ftmm base/ftstroke base/ftsynth
             base/ftsystem cff/cff gzip/ftgzip psaux/psaux pshinter/pshinter psnames/psnames raster/raster sfnt/sfnt smooth/smooth truetype/truetype)
  list(APPEND parts ${freetype}/src/${part}.c)
endforeach()
web_library(freetype2 ${freetype}/include PkgConfig::FREETYPE ${parts})
set(modules)
foreach(module Module_Class,autofit_module Driver_ClassRec,tt_driver Driver_ClassRec,cff_driver Module_Class,psaux_module Module_Class,psnames_module
               Module_Class,pshinter_module Module_Class,sfnt_module Renderer_Class,ft_smooth_renderer Renderer_Class,ft_raster1_renderer)
  string(APPEND modules "FT_USE_MODULE(FT_${module}_class)\n")
endforeach()
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/generated/ftmodules.h CONTENT "${modules}" @ONLY)
target_compile_definitions(freetype2 PRIVATE FT2_BUILD_LIBRARY FT_CONFIG_OPTION_SYSTEM_ZLIB FT_CONFIG_MODULES_H=<ftmodules.h>)
target_include_directories(freetype2 PRIVATE ${CMAKE_BINARY_DIR}/generated)
target_link_libraries(freetype2 PUBLIC z)

web_library(harfbuzz2 ${harfbuzz}/src PkgConfig::HARFBUZZ ${harfbuzz}/src/harfbuzz.cc)
target_compile_definitions(harfbuzz2 PRIVATE HAVE_FREETYPE=1 HB_NO_MT)
target_link_libraries(harfbuzz2 PUBLIC freetype2)
target_link_libraries(SDL2 PUBLIC harfbuzz2)             # on the desktop, PkgConfig::SDL contains harfbuzz, too

web_library(lz4lib ${lz4}/lib PkgConfig::LZ4 ${lz4}/lib/lz4.c)
include_directories(SYSTEM ${fmtlib}/include ${CMAKE_BINARY_DIR}/stb)            # the precompiled headers include fmt
web_library(fmt2 ${fmtlib}/include PkgConfig::FMT ${fmtlib}/src/format.cc)
file(GLOB parts ${imgui}/imgui*.cpp)
web_library(imgui2 ${imgui} PkgConfig::IMGUI ${parts})

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/stb/stb.c CONTENT "#define STB_IMAGE_WRITE_IMPLEMENTATION\n#include <stb_image_write.h>\n#include <stb_vorbis.c>\n")
file(GLOB parts ${libstb}/*.h)
file(COPY ${parts} DESTINATION ${CMAKE_BINARY_DIR}/stb/stb)                 # for <stb/stb_easy_font.h>
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/stb/stb_vorbis.h CONTENT "#include <stb_vorbis.c>\n")      # Debian's package has this header, too
web_library(stb "${libstb};${CMAKE_BINARY_DIR}/stb" PkgConfig::STB ${CMAKE_BINARY_DIR}/stb/stb.c)
add_library(no-curl INTERFACE)                           # no code, because the browser sends the requests
add_library(CURL::libcurl ALIAS no-curl)

set(CONTENT_DIRS "/content")                             # a folder in the page's in-memory file system

# Links the game for the web page, and two programs for Node.js: `pack`, which makes the page's data bundle, and `board`, which tests that
# replays end as they do on the desktop.
function(web_page)
  set(script ${CMAKE_SOURCE_DIR}/src/engine/web/page.js)
  # Two more builds of the game contain a scripted player: `played`, for tests/web/check.js, has the one scenario that ./test plays
  # on the page; `ways`, for tests/web/play.js, has all scenarios. `preview` is the game for ./run --web. Only `cloverbay`, which is
  # released, is linked with the optimizer: it takes longer than the rest of the link, and saves a fifth of the size.
  file(GLOB ways CONFIGURE_DEPENDS tests/scenarios/*.cpp)
  foreach(page played ways)
    add_executable(${page} EXCLUDE_FROM_ALL tests/helpers/BoardHand.cpp tests/helpers/ScriptedPlayer.cpp tests/helpers/Way.cpp
                   tests/web/PageHand.cpp
                   tools/levels/Bots.cpp)
    target_include_directories(${page} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${page} PRIVATE app)
    set_target_properties(${page} PROPERTIES UNITY_BUILD OFF)
    restrict_includes(${page} app)
  endforeach()
  target_sources(played PRIVATE tests/scenarios/visits.cpp)
  target_sources(ways PRIVATE ${ways})
  # Embeds the JSON files in which the scenarios describe their stores and offers, under the same paths as on the desktop.
  file(GLOB stores CONFIGURE_DEPENDS tests/scenarios/*.json tools/gameserver/offers.json)
  foreach(store ${stores})
    target_link_options(ways PRIVATE "SHELL:--embed-file \"${store}@${store}\"")
  endforeach()
  foreach(page cloverbay preview played ways)
    target_link_options(${page} PRIVATE --pre-js ${script} -sENVIRONMENT=web -sALLOW_MEMORY_GROWTH=1 -sINITIAL_MEMORY=64MB -sSTACK_SIZE=1MB
                        -sFORCE_FILESYSTEM=1 -sEXPORTED_FUNCTIONS=_main,_free -sINCOMING_MODULE_JS_API=canvas,preRun,arguments,instantiateWasm,noExitRuntime,printErr
                        "SHELL:-sDEFAULT_LIBRARY_FUNCS_TO_INCLUDE=\"@${CMAKE_BINARY_DIR}/functions.txt\"")
    set_property(TARGET ${page} APPEND PROPERTY LINK_DEPENDS ${script})
  endforeach()
  target_link_options(cloverbay PRIVATE --emit-symbol-map)      # writes the names of functions to bin/cloverbay.js.symbols
  foreach(program preview played ways pack)
    target_link_options(${program} PRIVATE -O1)
  endforeach()
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/functions.txt CONTENT "\$autoResumeAudioContext\n\$dynCall\n\$stringToNewUTF8\n")    # used in SDL's JavaScript and ours
  foreach(program board pack)
    target_link_options(${program} PRIVATE -sENVIRONMENT=node -sNODERAWFS=1 -sEXIT_RUNTIME=1 -sALLOW_MEMORY_GROWTH=1 -sSTACK_SIZE=1MB)
  endforeach()
endfunction()

# With wasm exceptions, clang 19 crashes on one coroutine of this file if it optimizes more than -O1 (in correlated-propagation).
set_source_files_properties(${CMAKE_SOURCE_DIR}/src/leveleditor/ServerPanels.cpp PROPERTIES
  SKIP_UNITY_BUILD_INCLUSION ON SKIP_PRECOMPILE_HEADERS ON COMPILE_OPTIONS "-O1;-include;${CMAKE_SOURCE_DIR}/cmake/ScreenHeaders.h")
