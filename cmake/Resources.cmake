include(cmake/Embed.cmake)

# Packs assets/resources and embeds the package into the library "resources".
file(GLOB_RECURSE resource_files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/assets/resources/*)
list(FILTER resource_files EXCLUDE REGEX "/README\\.md$")

add_executable(pack tools/pack/Pack.cpp)
target_link_libraries(pack PRIVATE ZLIB::ZLIB)

set(package ${CMAKE_BINARY_DIR}/resources.krf)
add_custom_command(
    OUTPUT ${package}
    COMMAND pack ${package} ${resource_files}
    DEPENDS pack ${resource_files}
    VERBATIM)

add_embedded_file(resources OxResourcePackage ${package})
