# quillbox_library(NAME FOLDER [USES libraries...] [SYSTEM libraries...] [QT])
#
# Builds the static library NAME from every .cpp under FOLDER. What lies in a
# folder `tests` becomes the program NAME_tests, what lies in a folder `bench`
# the program bench_GROUP for each file bench/GROUP.cpp. New files are found by
# themselves; no list has to be edited.
include(GoogleTest)

function(quillbox_library name folder)
  cmake_parse_arguments(ARG "QT" "" "USES;SYSTEM" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  set(tests ${sources})
  set(benches ${sources})
  list(FILTER tests INCLUDE REGEX "^${CMAKE_SOURCE_DIR}/.*/tests/")
  list(FILTER benches INCLUDE REGEX "^${CMAKE_SOURCE_DIR}/.*/bench/")
  # By the place under the folder: the path to the source tree may hold any name.
  list(FILTER sources EXCLUDE REGEX "^${CMAKE_SOURCE_DIR}/.*/(tests|bench|tools|main)/")

  if(sources)
    add_library(${name} STATIC ${sources})
    set(scope PUBLIC)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_link_libraries(${name} ${scope} ${ARG_USES} ${ARG_SYSTEM})
  if(ARG_QT AND sources)
    find_package(Qt6 REQUIRED COMPONENTS Widgets PrintSupport)
    target_link_libraries(${name} PRIVATE Qt6::Widgets Qt6::PrintSupport)
    target_compile_definitions(${name} PRIVATE QT_NO_KEYWORDS)
    target_precompile_headers(${name} PRIVATE ${CMAKE_SOURCE_DIR}/platform/ui/src/qt_all.h)
  endif()

  if(tests AND QUILLBOX_TESTS)
    add_executable(${name}_tests ${tests})
    target_link_libraries(${name}_tests PRIVATE ${name} GTest::gtest GTest::gmock)
    target_precompile_headers(${name}_tests PRIVATE <gtest/gtest.h> <string> <vector>)
    if(NOT EXISTS ${CMAKE_SOURCE_DIR}/${folder}/tests/main.cpp)
      target_link_libraries(${name}_tests PRIVATE GTest::gtest_main)
    endif()
    # One entry a program: fast to start, and every case still named in the output.
    add_test(NAME ${name} COMMAND ${name}_tests --gtest_brief=1)
    set_tests_properties(${name} PROPERTIES TIMEOUT 600
      ENVIRONMENT "QT_QPA_PLATFORM=offscreen;QUILLBOX_SOURCE=${CMAKE_SOURCE_DIR};QUILLBOX_BUILD=${CMAKE_BINARY_DIR}")
  endif()

  if(QUILLBOX_BENCH)
    foreach(file ${benches})
      get_filename_component(group ${file} NAME_WE)
      add_executable(bench_${group} EXCLUDE_FROM_ALL ${file})
      target_link_libraries(bench_${group} PRIVATE ${name})
      set_property(GLOBAL APPEND PROPERTY QUILLBOX_BENCHES bench_${group})
    endforeach()
  endif()
endfunction()

find_package(GTest REQUIRED)
