if(NOT CMAKE_CXX_COMPILER_ID MATCHES "Clang")
    message(FATAL_ERROR "The game is compiled with Clang, which its presets name: cmake --preset release")
endif()

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR})
set(CMAKE_ENABLE_EXPORTS ON) # error traces name their functions

add_compile_options(-Wall -Wextra -Werror -Wnon-virtual-dtor -Woverloaded-virtual -Wno-missing-field-initializers)
# Clang blames the caller of std::stable_sort for what libstdc++ 12 uses inside it.
add_compile_options(-Wno-deprecated-declarations)

if(SANITIZE)
    set(sanitizers -fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_compile_options(${sanitizers} -D_GLIBCXX_ASSERTIONS -DSANITIZED)
    # Where the kernel scatters programs over 32 bits, a movable one may land in the sanitizer's own memory.
    add_link_options(${sanitizers} -no-pie)
endif()

# Checking each use of a pointer doubles the compiler's work, and finds little that the address sanitizer doesn't. Only
# the engine, which handles raw memory, pays for it.
set(FEWER_POINTER_CHECKS -fno-sanitize=null,alignment,vptr,pointer-overflow,object-size,nonnull-attribute
    -fno-sanitize=function)

# Archives only name their objects instead of copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <OBJECTS>")

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_CURRENT_LIST_DIR}/cached ${CMAKE_SOURCE_DIR})
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
endif()

set(STANDARD_HEADERS <algorithm> <array> <chrono> <cmath> <cstdint> <filesystem> <functional> <map> <memory>
    <optional> <set> <span> <stdexcept> <string> <string_view> <unordered_map> <utility> <variant> <vector>)

# room(NAME STATIC|PROGRAM FOLDER... [EXCEPT FOLDER]): one target of every source file below the folders.
function(room name kind)
    cmake_parse_arguments(PARSE_ARGV 2 arg "" "EXCEPT" "")
    list(TRANSFORM arg_UNPARSED_ARGUMENTS APPEND "/*.cpp" OUTPUT_VARIABLE patterns)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} ${patterns})
    if(arg_EXCEPT)
        list(FILTER sources EXCLUDE REGEX "^${arg_EXCEPT}/")
    endif()
    if(TEST_FILES AND name STREQUAL "app_tests")
        set(others ${sources})
        list(FILTER others INCLUDE REGEX "Test\\.cpp$")
        list(FILTER others EXCLUDE REGEX "${TEST_FILES}")
        list(REMOVE_ITEM sources ${others} "")
    endif()
    if(kind STREQUAL "PROGRAM")
        add_executable(${name} ${sources})
    else()
        add_library(${name} ${kind} ${sources})
    endif()
    target_precompile_headers(${name} PRIVATE ${STANDARD_HEADERS})
    if(SANITIZE AND NOT name MATCHES "^(base|engine)$")
        target_compile_options(${name} PRIVATE ${FEWER_POINTER_CHECKS})
    endif()
endfunction()
