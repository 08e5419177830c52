# Compiles cmake/Precompiled.h once for all folders. The compiler writes the checkout's path into the result, so the digest
# beside it tells the compiler's cache what counts; that way several checkouts share what it holds.
file(RELATIVE_PATH to_source ${PROJECT_BINARY_DIR} ${PROJECT_SOURCE_DIR})
get_directory_property(options COMPILE_OPTIONS)
separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_RELWITHDEBINFO}")
set(PRECOMPILED ${PROJECT_BINARY_DIR}/precompiled.pch)
set(compile ${CMAKE_CXX_COMPILER} ${flags} ${options} -std=c++20 -I${to_source} -x c++-header ${to_source}/cmake/Precompiled.h)
add_custom_command(OUTPUT ${PRECOMPILED}
    COMMAND ${compile} -Xclang -fno-pch-timestamp -fpch-instantiate-templates -MD -MT precompiled.pch -MF precompiled.d
            -o precompiled.pch
    COMMAND ${compile} -E -P -o precompiled.i
    COMMAND ${CMAKE_COMMAND} -E sha256sum precompiled.i > precompiled.pch.sum
    DEPENDS ${PROJECT_SOURCE_DIR}/cmake/Precompiled.h DEPFILE precompiled.d
    WORKING_DIRECTORY ${PROJECT_BINARY_DIR} COMMENT "Compiling what all files begin with" VERBATIM)
add_custom_target(precompiled_header DEPENDS ${PRECOMPILED})

# Lets the sources of a target begin with it.
function(precompiled target)
    get_target_property(sources ${target} SOURCES)
    add_dependencies(${target} precompiled_header)
    set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${PRECOMPILED})
    target_compile_options(${target} PRIVATE "SHELL:-Xclang -include-pch -Xclang precompiled.pch -Xclang -fno-pch-timestamp")
endfunction()
