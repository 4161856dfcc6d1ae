# One set of flags for everything: the same floating point on every machine, warnings are errors,
# compiled files are shared through ccache.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})

option(TAVREL_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(TAVREL_FUZZ "Build tests/fuzz as libFuzzer targets; needs clang" OFF)

option(TAVREL_STRICT "Stop at warnings; ./run does without where a later compiler has new ones" ON)
if(TAVREL_STRICT)
    set(stop_at_warnings -Werror)
endif()
add_compile_options(-fPIC -Wall -Wextra ${stop_at_warnings} -Wno-missing-field-initializers -ffp-contract=off)
add_compile_definitions($<$<CONFIG:Debug>:TAVREL_DEBUG_BUILD>)
include_directories(${CMAKE_SOURCE_DIR})

if(TAVREL_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all
                        -fno-omit-frame-pointer -g1
                        $<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>
                        # Clang 14 cannot check calls in files with coroutines.
                        $<$<CXX_COMPILER_ID:Clang>:-fno-sanitize=function>)
    add_link_options(-fsanitize=address,undefined)
endif()

if(TAVREL_FUZZ)
    add_compile_options(-fsanitize=fuzzer-no-link)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    # Precompiled headers are safe to cache once their time stamps are left out of the key.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
    if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
        add_compile_options(-fpch-preprocess)
    endif()
endif()
