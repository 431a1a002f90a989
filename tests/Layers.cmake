# Checks what the sources of each layer include: their own layer and those before it, and the headers of the
# system in the first one alone. LAYERS lists them, lowest first; ROOT is the folder that holds src/.
set(libraries "zlib|png|ft2build|freetype/.*|FLAC/.*|mpg123|.mmintrin|cxxabi") # not of the system

set(known "")
set(faults "")
foreach(layer IN LISTS LAYERS)
    list(APPEND known ${layer})
    list(JOIN known "|" allowed)
    file(GLOB_RECURSE sources ${ROOT}/src/${layer}/*)
    foreach(source IN LISTS sources)
        file(STRINGS ${source} includes REGEX "^#include ")
        foreach(include IN LISTS includes)
            if(include MATCHES "^#include \"([a-z]+)/" AND NOT CMAKE_MATCH_1 MATCHES "^(${allowed})$")
                string(APPEND faults "${source}: ${include}\n")
            elseif(include MATCHES "^#include <(.*)\\.h>" AND NOT layer STREQUAL platform
                   AND NOT CMAKE_MATCH_1 MATCHES "^(${libraries})$")
                string(APPEND faults "${source}: ${include}\n")
            endif()
        endforeach()
    endforeach()
endforeach()
if(faults)
    message(FATAL_ERROR "These belong to a layer above, or to platform alone:\n${faults}")
endif()
