# quillbox_library(NAME FOLDER [USES libraries...] [SYSTEM libraries...] [TESTS_USE libraries...]
#                  [EXCEPT subfolders...] [QT])
#
# Builds the static library NAME from every .cpp under FOLDER; no list has to be edited.
#   tests/*.cpp       become the program NAME_tests
#   bench/GROUP.cpp   becomes the program bench_GROUP
#   fuzz/WHAT.cpp     becomes the program fuzz_WHAT; its seed inputs lie in fuzz/WHAT/
# EXCEPT names subfolders that belong to another target. USES is also the law for
# #include lines: scripts/check_includes.py reads it from libraries.txt.
find_package(GTest REQUIRED)

set(QUILLBOX_LIBRARY_LIST "${CMAKE_BINARY_DIR}/libraries.txt")
file(WRITE "${QUILLBOX_LIBRARY_LIST}" "")

# The standard headers that nearly every source reads are compiled once, for all targets.
set(QUILLBOX_COMMON_HEADERS <algorithm> <array> <cmath> <cstdint> <functional> <map> <memory> <optional> <set>
                            <span> <string> <string_view> <unordered_map> <utility> <vector>)
file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/empty.cpp" CONTENT "")
add_library(common_headers OBJECT "${CMAKE_BINARY_DIR}/empty.cpp")
target_precompile_headers(common_headers PRIVATE ${QUILLBOX_COMMON_HEADERS})
add_library(test_headers OBJECT EXCLUDE_FROM_ALL "${CMAKE_BINARY_DIR}/empty.cpp")
target_precompile_headers(test_headers PRIVATE ${QUILLBOX_COMMON_HEADERS} <gtest/gtest.h> <gmock/gmock.h>)
target_link_libraries(test_headers PRIVATE GTest::gtest GTest::gmock)

# The project's root as the beginning of a file pattern.
string(REGEX REPLACE "([][*?])" "[\\1]" QUILLBOX_ROOT_PATTERN "${PROJECT_SOURCE_DIR}")

# The .cpp files under FOLDER, as paths from the project's root. Patterns are only ever
# matched against these: the path to the root may hold any character.
function(quillbox_sources result folder)
  file(GLOB_RECURSE files RELATIVE "${PROJECT_SOURCE_DIR}" CONFIGURE_DEPENDS "${QUILLBOX_ROOT_PATTERN}/${folder}/*.cpp")
  set(${result} ${files} PARENT_SCOPE)
endfunction()

# Moves the files that lie in a folder called KIND from the list FROM to the list INTO.
function(quillbox_take from kind into)
  set(taken ${${from}})
  set(rest ${${from}})
  list(FILTER taken INCLUDE REGEX "/${kind}/")
  list(FILTER rest EXCLUDE REGEX "/${kind}/")
  set(${into} ${taken} PARENT_SCOPE)
  set(${from} ${rest} PARENT_SCOPE)
endfunction()

# Puts sources of neighbouring folders together into batches, each compiled as one: the headers cost
# more than the code behind them. A batch ends with its folder, if it can, so that a new file
# leaves the others alone. Inside a library, names that only one file uses therefore differ.
function(quillbox_batches result name)
  if(NOT QUILLBOX_BATCHES OR NOT ARGN)
    set(${result} ${ARGN} PARENT_SCOPE)
    return()
  endif()
  set(batches "")
  set(batch "")
  set(last_folder "")
  foreach(source ${ARGN} "")
    get_filename_component(folder "${source}" DIRECTORY)
    list(LENGTH batch size)
    if(size GREATER_EQUAL 10 OR source STREQUAL "" OR (size GREATER_EQUAL 5 AND NOT folder STREQUAL last_folder))
      list(LENGTH batches number)
      list(JOIN batch "\"\n#include \"" includes)
      file(CONFIGURE OUTPUT "${CMAKE_BINARY_DIR}/batches/${name}/${number}.cpp" CONTENT "#include \"${includes}\"\n" @ONLY)
      list(APPEND batches "${CMAKE_BINARY_DIR}/batches/${name}/${number}.cpp")
      set(batch "")
    endif()
    list(APPEND batch ${source})
    set(last_folder "${folder}")
  endforeach()
  set(${result} ${batches} PARENT_SCOPE)
endfunction()

# Each suite has settings and user dictionaries of its own, and leaves the developer's alone.
function(quillbox_test name)
  add_test(NAME ${name} COMMAND ${ARGN})
  set(home "${CMAKE_BINARY_DIR}/homes/${name}")
  set_tests_properties(${name} PROPERTIES TIMEOUT 1500
    ENVIRONMENT "QT_QPA_PLATFORM=offscreen;QUILLBOX_SOURCE=${PROJECT_SOURCE_DIR};QUILLBOX_BUILD=${CMAKE_BINARY_DIR};XDG_DATA_HOME=${home}/data;XDG_CONFIG_HOME=${home}/config")
endfunction()

function(quillbox_use_qt name)
  find_package(Qt6 REQUIRED COMPONENTS Widgets PrintSupport)
  target_link_libraries(${name} PRIVATE Qt6::Widgets Qt6::PrintSupport)
  target_compile_definitions(${name} PRIVATE QT_NO_KEYWORDS)
  target_precompile_headers(${name} PRIVATE <QtCore/QtCore> <QtGui/QtGui> <QtPrintSupport/QtPrintSupport>
                                            <QtWidgets/QtWidgets>)
  # Only the sources in src/ speak to the toolkit; the others need not load its headers.
  set(plain ${ARGN})
  list(FILTER plain EXCLUDE REGEX "/src/")
  set_source_files_properties(${plain} PROPERTIES SKIP_PRECOMPILE_HEADERS ON)
endfunction()

function(quillbox_library name folder)
  cmake_parse_arguments(ARG "QT" "" "USES;SYSTEM;TESTS_USE;EXCEPT" ${ARGN})
  string(REPLACE ";" " " uses "${ARG_USES}")
  file(APPEND "${QUILLBOX_LIBRARY_LIST}" "${name} ${folder} ${uses}\n")

  quillbox_sources(sources ${folder})
  foreach(other ${ARG_EXCEPT})
    list(FILTER sources EXCLUDE REGEX "^${folder}/${other}/")
  endforeach()
  quillbox_take(sources tests tests)
  quillbox_take(sources bench benches)
  quillbox_take(sources fuzz fuzzers)

  if(sources)
    quillbox_take(sources src toolkit_sources)
    quillbox_batches(sources ${name} ${sources})
    quillbox_batches(toolkit_sources ${name}/src ${toolkit_sources})
    add_library(${name} STATIC ${sources} ${toolkit_sources})
    target_link_libraries(${name} PUBLIC ${ARG_USES} ${ARG_SYSTEM})
    if(ARG_QT)
      quillbox_use_qt(${name} ${sources})
    else()
      target_precompile_headers(${name} REUSE_FROM common_headers)
    endif()
  else()
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${ARG_USES} ${ARG_SYSTEM})
  endif()

  # Whatever stands on the toolkit has windows, and its tests need an application.
  set(windows ${ARG_QT})
  foreach(used ${ARG_USES})
    get_target_property(used_has_windows ${used} QUILLBOX_WINDOWS)
    if(used_has_windows)
      set(windows TRUE)
    endif()
  endforeach()
  set_target_properties(${name} PROPERTIES QUILLBOX_WINDOWS ${windows})

  if(tests AND QUILLBOX_TESTS)
    quillbox_batches(tests ${name}_tests ${tests})
    add_executable(${name}_tests ${tests})
    target_link_libraries(${name}_tests PRIVATE ${name} ${ARG_TESTS_USE} GTest::gtest GTest::gmock)
    target_precompile_headers(${name}_tests REUSE_FROM test_headers)
    if(windows)
      target_link_libraries(${name}_tests PRIVATE window_test_main)
    else()
      target_link_libraries(${name}_tests PRIVATE GTest::gtest_main)
    endif()
    # One entry a program: fast to start, and every case still named in the output.
    quillbox_test(${name} ${name}_tests --gtest_brief=1)
    set_tests_properties(${name} PROPERTIES FAIL_REGULAR_EXPRESSION " 0 tests from 0 test suites")
  endif()

  foreach(file ${benches})
    get_filename_component(group ${file} NAME_WE)
    add_executable(bench_${group} EXCLUDE_FROM_ALL ${file})
    target_link_libraries(bench_${group} PRIVATE ${name})
    target_precompile_headers(bench_${group} REUSE_FROM common_headers)
    add_dependencies(benchmarks bench_${group})
  endforeach()

  # In an ordinary build a fuzzer is a test that plays its seed inputs.
  foreach(file ${fuzzers})
    get_filename_component(what ${file} NAME_WE)
    get_filename_component(place ${file} DIRECTORY)
    if(QUILLBOX_FUZZ)
      add_executable(fuzz_${what} ${file})
      target_link_libraries(fuzz_${what} PRIVATE ${name} -fsanitize=fuzzer)
    elseif(QUILLBOX_TESTS)
      add_executable(fuzz_${what} ${file})
      target_link_libraries(fuzz_${what} PRIVATE ${name} play_seeds)
      quillbox_test(seeds_${what} fuzz_${what} "${PROJECT_SOURCE_DIR}/${place}/${what}")
    endif()
  endforeach()
endfunction()

add_custom_target(benchmarks)
add_library(play_seeds STATIC EXCLUDE_FROM_ALL tools/play_seeds.cpp)
add_library(window_test_main OBJECT EXCLUDE_FROM_ALL tools/window_test_main.cpp)
target_link_libraries(window_test_main PRIVATE GTest::gtest)
