# A folder of code is an object library: every class in it is linked, also one that only a text file names.
#
#   code_folder(engine_scene USES engine_base LIBRARIES PkgConfig::SDL2)
#
# builds all .cpp files of the folder and of its subfolders. USES names the folders whose headers it
# includes, as far as these don't use each other; LIBRARIES is what it needs from outside.
function(code_folder name)
    cmake_parse_arguments(ARG "" "" "USES;LIBRARIES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp)
    # Users of the folder need its headers and libraries, without the objects, which a program links once.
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
    file(GLOB_RECURSE headers CONFIGURE_DEPENDS *.h)
    set_property(GLOBAL APPEND PROPERTY CODE_SOURCES ${sources} ${headers})
    set_property(GLOBAL APPEND_STRING PROPERTY CODE_LISTS
        "list(APPEND code_folders ${name})\nset(path_${name} ${CMAKE_CURRENT_SOURCE_DIR})\nset(uses_${name} ${ARG_USES})\n")
endfunction()

# Compares the USES lists of all folders with their includes, now and whenever a source changes.
function(check_includes)
    get_property(lists GLOBAL PROPERTY CODE_LISTS)
    get_property(sources GLOBAL PROPERTY CODE_SOURCES)
    set(file ${CMAKE_BINARY_DIR}/folders.cmake)
    file(CONFIGURE OUTPUT ${file} CONTENT "${lists}")
    include(${file})
    include(${PROJECT_SOURCE_DIR}/cmake/includes.cmake)
    set(stamp ${CMAKE_BINARY_DIR}/includes.stamp)
    add_custom_command(OUTPUT ${stamp} DEPENDS ${sources} ${file} ${PROJECT_SOURCE_DIR}/cmake/includes.cmake
        COMMAND ${CMAKE_COMMAND} -D LISTS=${file} -P ${PROJECT_SOURCE_DIR}/cmake/includes.cmake
        COMMAND ${CMAKE_COMMAND} -E touch ${stamp} COMMENT "Comparing includes with the floors")
    add_custom_target(includes ALL DEPENDS ${stamp})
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
