# Compiles cmake/Precompiled.h once for all folders. The compiler writes the checkout's path into the result, so the digest
# beside it tells the compiler's cache what counts; that way several checkouts share what it holds.
cmake_path(GET CMAKE_CURRENT_LIST_DIR PARENT_PATH checkout)
file(RELATIVE_PATH to_source ${PROJECT_BINARY_DIR} ${checkout})
get_directory_property(options COMPILE_OPTIONS)
get_directory_property(folders INCLUDE_DIRECTORIES)
list(TRANSFORM folders PREPEND -I)
string(TOUPPER "${CMAKE_BUILD_TYPE}" kind)
separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${kind}}")
set(PRECOMPILED ${PROJECT_BINARY_DIR}/precompiled.pch)
set(compile ${CMAKE_CXX_COMPILER} ${flags} ${options} -std=c++20 -I${to_source} ${folders} -x c++-header ${to_source}/cmake/Precompiled.h)
add_custom_command(OUTPUT ${PRECOMPILED}
    COMMAND ${CMAKE_COMMAND} -E env CCACHE_DISABLE=1 ${compile} -Xclang -fno-pch-timestamp -fpch-instantiate-templates -MD -MT precompiled.pch -MF precompiled.d
            -o precompiled.pch
    COMMAND ${compile} -E -P -o precompiled.i
    COMMAND ${CMAKE_COMMAND} -E sha256sum precompiled.i > precompiled.pch.sum
    DEPENDS ${checkout}/cmake/Precompiled.h DEPFILE precompiled.d
    WORKING_DIRECTORY ${PROJECT_BINARY_DIR} COMMENT "Compiling what all files begin with" VERBATIM)
add_custom_target(precompiled_header DEPENDS ${PRECOMPILED})

# Lets the sources of a target begin with it.
function(precompiled target)
    get_target_property(sources ${target} SOURCES)
    add_dependencies(${target} precompiled_header)
    set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${PRECOMPILED})
    target_compile_options(${target} PRIVATE
        "$<$<COMPILE_LANGUAGE:CXX>:SHELL:-Xclang -include-pch -Xclang precompiled.pch -Xclang -fno-pch-timestamp>")
endfunction()
