# A folder of code is an object library: every class in it is linked, also one that only a text file names.
#
#   code_folder(engine_scene USES engine_base LIBRARIES PkgConfig::SDL2)
#
# builds all .cpp files of the folder and of its subfolders. USES names the folders whose headers it
# includes, LIBRARIES what it needs from outside.
function(code_folder name)
    cmake_parse_arguments(ARG "" "" "USES;LIBRARIES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    # What its users need: headers and libraries, without the objects, which a program links once.
    add_library(${name}_headers INTERFACE)
    target_include_directories(${name}_headers INTERFACE ${PROJECT_SOURCE_DIR})
    target_link_libraries(${name}_headers INTERFACE ${ARG_LIBRARIES})
    foreach(used ${ARG_USES})
        target_link_libraries(${name}_headers INTERFACE ${used}_headers)
    endforeach()
    add_library(${name} OBJECT ${sources})
    target_link_libraries(${name} PUBLIC ${name}_headers)
    # The server's folders use no scenes, and a header of theirs would bring calls that nobody there answers.
    if(NOT name MATCHES "^(services_|engine_base|engine_wire)")
        precompiled(${name})
    endif()
    set_property(GLOBAL APPEND PROPERTY CODE_FOLDERS ${name})
endfunction()

# Links folders into a program, one by one or all whose names begin alike: program_folders(tessora "engine_*" "game_*").
# Stands behind the add_subdirectory() of all of them.
function(program_folders program)
    get_property(folders GLOBAL PROPERTY CODE_FOLDERS)
    foreach(pattern ${ARGN})
        string(REPLACE "*" ".*" pattern "^${pattern}$")
        foreach(folder ${folders})
            if(folder MATCHES "${pattern}")
                target_link_libraries(${program} PRIVATE ${folder})
            endif()
        endforeach()
    endforeach()
endfunction()
