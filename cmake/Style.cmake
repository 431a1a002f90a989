# Draws the pictures of the style, packs them with its definition and fonts, and embeds the package into the
# library "style".
set(style ${PROJECT_SOURCE_DIR}/assets/style)
foreach(weight Regular Medium)
    find_file(ROBOTO_${weight} Roboto-${weight}.ttf REQUIRED
        PATHS /usr/share/fonts /usr/local/share/fonts
        PATH_SUFFIXES truetype/roboto/unhinted/RobotoTTF truetype/roboto roboto google-roboto TTF)
endforeach()

add_executable(stylepack tools/stylepack/StylePack.cpp tools/stylepack/Art.cpp)
target_link_libraries(stylepack PRIVATE graphics)

set(STYLE_PACKAGE ${PROJECT_BINARY_DIR}/Default.krf)
set(inputs ${style}/style.xml ${style}/art.txt ${ROBOTO_Regular} ${ROBOTO_Medium} ${style}/Roboto-license.txt)
add_custom_command(
    OUTPUT ${STYLE_PACKAGE}
    COMMAND stylepack ${STYLE_PACKAGE} ${inputs}
    DEPENDS stylepack ${inputs}
    VERBATIM)
add_embedded_file(style OxStylePackage ${STYLE_PACKAGE})

set(STYLE_FILES ${STYLE_PACKAGE} ${style}/Roboto-license.txt) # that lie beside the plug-in
