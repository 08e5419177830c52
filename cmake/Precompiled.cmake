# The headers of common.h, read once instead of by every source. The checksum beside it tells ccache that the result is the
# same in every checkout.
string(TOUPPER "${CMAKE_BUILD_TYPE}" build_type)
separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${build_type}}")
get_directory_property(options COMPILE_OPTIONS)
set(precompiled ${CMAKE_BINARY_DIR}/common.h.pch)
add_custom_command(
    OUTPUT ${precompiled}
    COMMAND ${CMAKE_CXX_COMPILER} ${flags} ${options} -std=c++20 -x c++-header ${PROJECT_SOURCE_DIR}/cmake/common.h -o ${precompiled}
    COMMAND ${CMAKE_COMMAND} -E sha256sum common.h > ${precompiled}.sum
    DEPENDS ${PROJECT_SOURCE_DIR}/cmake/common.h
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}/cmake
    COMMENT "Reading common headers")
add_custom_target(precompiled_headers DEPENDS ${precompiled})

function(use_precompiled target)
    target_compile_options(${target} PRIVATE "SHELL:-include-pch ${precompiled}")
    add_dependencies(${target} precompiled_headers)
endfunction()
