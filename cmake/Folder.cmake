# A folder of code is an object library: every class in it is linked, also one that only a text file names.
#
#   code_folder(engine_scene USES engine_base LIBRARIES PkgConfig::SDL2)
#
# builds all .cpp files of the folder and of its subfolders. USES names the folders whose headers it
# includes, LIBRARIES what it needs from outside. A program then takes whole folders with program_folders().
function(code_folder name)
    cmake_parse_arguments(ARG "" "" "USES;LIBRARIES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    add_library(${name} OBJECT ${sources})
    target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name} PUBLIC ${ARG_LIBRARIES})
    foreach(used ${ARG_USES})
        # Headers and libraries of the used folder, without its objects: those are linked once, by the program.
        target_include_directories(${name} PUBLIC $<TARGET_PROPERTY:${used},INTERFACE_INCLUDE_DIRECTORIES>)
        target_link_libraries(${name} PUBLIC $<TARGET_PROPERTY:${used},INTERFACE_LINK_LIBRARIES>)
    endforeach()
endfunction()

function(program_folders program)
    target_link_libraries(${program} PRIVATE ${ARGN})
endfunction()
