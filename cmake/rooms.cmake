# Remembers a room for the test that holds its includes against what it may use.
function(tavrel_declare_room name folder)
    file(APPEND ${CMAKE_BINARY_DIR}/rooms.txt "${name} ${folder} ${ARGN}\n")
endfunction()

# tavrel_room(NAME FOLDER USES LIBRARY...) declares a room: the library of all sources below its
# folder, but for those that lie in a room of their own further down. tavrel_make_rooms() makes them.
function(tavrel_room name folder)
    cmake_parse_arguments(ROOM "" "" "USES" ${ARGN})
    list(JOIN ROOM_USES " " uses)
    tavrel_declare_room(${name} ${folder} "${uses}")
    set_property(GLOBAL APPEND PROPERTY TAVREL_ROOMS ${name})
    set_property(GLOBAL PROPERTY TAVREL_FOLDER_${name} ${folder})
    set_property(GLOBAL PROPERTY TAVREL_USES_${name} ${ROOM_USES})
endfunction()

# Makes the libraries of all declared rooms. They share one precompiled header, that of core.
function(tavrel_make_rooms)
    get_property(rooms GLOBAL PROPERTY TAVREL_ROOMS)
    foreach(name IN LISTS rooms)
        get_property(folder GLOBAL PROPERTY TAVREL_FOLDER_${name})
        get_property(uses GLOBAL PROPERTY TAVREL_USES_${name})
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
        foreach(other IN LISTS rooms)
            get_property(nested GLOBAL PROPERTY TAVREL_FOLDER_${other})
            if(nested MATCHES "^${folder}/")
                list(FILTER sources EXCLUDE REGEX "/${nested}/")
            endif()
        endforeach()
        if(NOT sources)
            add_library(${name} INTERFACE)
            target_link_libraries(${name} INTERFACE ${uses})
            continue()
        endif()
        add_library(${name} STATIC ${sources})
        tavrel_join(${name} ${sources})
        if(TAVREL_FUZZ)
            set_target_properties(${name} PROPERTIES EXCLUDE_FROM_ALL ON) # only what decoders need
        endif()
        target_link_libraries(${name} PUBLIC ${uses})
        if(name STREQUAL core)
            # Named without its folder, so that another checkout may take the result from the cache.
            target_precompile_headers(core PRIVATE <game/core/precompiled.h>)
        else()
            target_precompile_headers(${name} REUSE_FROM core)
        endif()
    endforeach()
endfunction()

# Gives a program the precompiled header of platform if it sees Qt through a room that it uses, or
# else that of core: Qt takes longer to parse than all the rest.
function(tavrel_precompile target)
    set(header core)
    foreach(room platform launcher program)
        if(room IN_LIST ARGN)
            set(header platform)
        endif()
    endforeach()
    target_precompile_headers(${target} REUSE_FROM ${header})
endfunction()

# What test programs share: main(), the test framework and, parsed once, the headers that all of them
# read. Tests are compiled far more often than they run: they are not optimised, and the compiler
# takes some 40 MB more instead of tidying its memory.
function(tavrel_test_base name)
    if(TAVREL_FUZZ)
        return()
    endif()
    cmake_parse_arguments(BASE "" "" "USES;HEADERS" ${ARGN})
    add_library(${name} STATIC ${CMAKE_SOURCE_DIR}/tests/main.cpp)
    target_link_libraries(${name} PUBLIC ${BASE_USES} GTest::gtest GTest::gmock)
    target_compile_options(${name} PUBLIC
        -O0 $<$<CXX_COMPILER_ID:GNU>:--param=ggc-min-heapsize=400000>)
    target_precompile_headers(${name} PRIVATE <tests/precompiled.h> ${BASE_HEADERS})
endfunction()

# tavrel_tests(ROOM USES LIBRARY...) makes one test program from all sources below tests/ROOM.
function(tavrel_tests room)
    if(TAVREL_FUZZ)
        return()
    endif()
    cmake_parse_arguments(TESTS "" "" "USES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${room}/*.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(test_${room} ${sources})
    tavrel_join(test_${room} ${sources})
    set(base test_base)
    if(TESTS_USES MATCHES "platform|launcher")
        set(base test_base_qt)
    endif()
    target_link_libraries(test_${room} PRIVATE ${TESTS_USES} ${base})
    target_precompile_headers(test_${room} REUSE_FROM ${base})
    set_target_properties(test_${room} PROPERTIES RUNTIME_OUTPUT_DIRECTORY
                                                  ${CMAKE_BINARY_DIR}/tests)
    add_test(NAME ${room} COMMAND test_${room} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${room} PROPERTIES ENVIRONMENT
        "QT_QPA_PLATFORM=offscreen;QT_QUICK_BACKEND=software;SDL_AUDIODRIVER=dummy;SDL_VIDEODRIVER=dummy;ASAN_OPTIONS=detect_leaks=0")
endfunction()

# tavrel_bench(ROOM USES LIBRARY...) makes one benchmark program from all sources below bench/ROOM.
function(tavrel_bench room)
    cmake_parse_arguments(BENCH "" "" "USES" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${room}/*.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(bench_${room} ${sources})
    tavrel_join(bench_${room} ${sources})
    target_link_libraries(bench_${room} PRIVATE ${BENCH_USES} benchmark::benchmark_main)
    tavrel_precompile(bench_${room} ${BENCH_USES})
    set_target_properties(bench_${room} PROPERTIES RUNTIME_OUTPUT_DIRECTORY
                                                   ${CMAKE_BINARY_DIR}/bench)
endfunction()

# tavrel_fuzz(NAME USES LIBRARY... [INPUTS COUNT]) makes a program from tests/fuzz/NAME.cpp that
# feeds a decoder with broken data: a short fixed run among the tests or, in a build with
# TAVREL_FUZZ, a libFuzzer target that searches for as long as it is let.
function(tavrel_fuzz name)
    cmake_parse_arguments(FUZZ "" "INPUTS" "USES" ${ARGN})
    set(target fuzz_${name})
    add_executable(${target} ${CMAKE_SOURCE_DIR}/tests/fuzz/${name}.cpp)
    target_link_libraries(${target} PRIVATE ${FUZZ_USES})
    target_precompile_headers(${target} REUSE_FROM core)
    set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/tests)
    if(TAVREL_FUZZ)
        target_link_options(${target} PRIVATE -fsanitize=fuzzer)
    else()
        target_sources(${target} PRIVATE ${CMAKE_SOURCE_DIR}/tests/fuzz/driver.cpp)
        if(FUZZ_INPUTS)
            target_compile_definitions(${target} PRIVATE FUZZ_INPUTS=${FUZZ_INPUTS})
        endif()
        add_test(NAME ${target} COMMAND ${target})
        set_tests_properties(${target} PROPERTIES TIMEOUT 120 ENVIRONMENT
                                                  "ASAN_OPTIONS=detect_leaks=0")
    endif()
endfunction()
