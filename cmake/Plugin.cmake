include_guard(GLOBAL)

# Without a prefix of the user's, the plug-in goes where the hosts of the user who builds it look.
set(USER_HOME "$ENV{HOME}" CACHE PATH "Folder whose .vst and .vst3 hosts search")
if(CMAKE_INSTALL_PREFIX_INITIALIZED_TO_DEFAULT)
    set(CMAKE_INSTALL_PREFIX ${USER_HOME} CACHE PATH "Where to install" FORCE)
endif()

# Installing writes it. Made here, it stays the user's when that is done with sudo.
file(TOUCH ${PROJECT_BINARY_DIR}/install_manifest.txt)

# add_plugin(NAME FOLDER LIBRARY [SOURCES...]): one shared library for both interfaces, as FOLDER/NAME.so for
# VST 2.4 and inside the bundle FOLDER/NAME.vst3. LIBRARY holds the effect, or the sources do.
function(add_plugin name folder library)
    set(target ${name}_plugin)
    # The objects of the adapters, since nothing here calls the functions that hosts look for.
    add_library(${target} MODULE $<TARGET_OBJECTS:hosts> ${ARGN})
    target_link_libraries(${target} PRIVATE ${library})
    set_target_properties(${target} PROPERTIES
        PREFIX "" OUTPUT_NAME ${name} LIBRARY_OUTPUT_DIRECTORY ${folder}
        LINK_DEPENDS ${PROJECT_SOURCE_DIR}/cmake/exports.map)
    target_link_options(${target} PRIVATE -Wl,-Bsymbolic -Wl,--defsym=main=VSTPluginMain
        -Wl,--version-script=${PROJECT_SOURCE_DIR}/cmake/exports.map)
    if(NOT SANITIZE) # their functions come with the program
        target_link_options(${target} PRIVATE -Wl,--no-undefined)
    endif()
    set(inside ${folder}/${name}.vst3/Contents/${CMAKE_SYSTEM_PROCESSOR}-linux)
    add_custom_command(TARGET ${target} POST_BUILD
        COMMAND ${CMAKE_COMMAND} -E make_directory ${inside}/OxTexturedStyles
        COMMAND ${CMAKE_COMMAND} -E copy $<TARGET_FILE:${target}> ${inside}
        COMMAND ${CMAKE_COMMAND} -E copy ${STYLE_FILES} ${inside}/OxTexturedStyles)
endfunction()

# install_plugin(NAME): puts both into .vst and .vst3 of the user, or into lib/vst and lib/vst3 of another prefix.
function(install_plugin name)
    install(CODE "
        set(folder \${CMAKE_INSTALL_PREFIX}/lib/)
        if(CMAKE_INSTALL_PREFIX STREQUAL \"${USER_HOME}\")
            set(folder \${CMAKE_INSTALL_PREFIX}/.)
        endif()
        file(INSTALL \"${PROJECT_BINARY_DIR}/${name}.so\" DESTINATION \${folder}vst)
        file(INSTALL \"${PROJECT_BINARY_DIR}/${name}.vst3\" DESTINATION \${folder}vst3)
        if(CMAKE_INSTALL_PREFIX STREQUAL \"${USER_HOME}\") # with sudo they would belong to root
            set(give chown --quiet --no-dereference \"--reference=${USER_HOME}\")
            execute_process(COMMAND \${give} \${folder}vst \${folder}vst3)
            execute_process(COMMAND \${give} -R \${folder}vst/${name}.so \${folder}vst3/${name}.vst3)
        endif()")
endfunction()
