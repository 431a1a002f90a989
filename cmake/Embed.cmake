include_guard(GLOBAL)

# add_embedded_file(NAME SYMBOL FILE): a library with the file's bytes between SYMBOL and SYMBOLEnd.
function(add_embedded_file name symbol package)
    set(source ${CMAKE_BINARY_DIR}/${name}.cpp)
    configure_file(${PROJECT_SOURCE_DIR}/cmake/Embedded.cpp.in ${source} @ONLY)
    set_source_files_properties(${source} PROPERTIES OBJECT_DEPENDS ${package})
    add_library(${name} STATIC ${source})
endfunction()
