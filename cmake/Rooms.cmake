# A storey is a top folder; a room is a folder in it and one object library.
#
#   storey(engine base math ...)           adds the rooms that exist
#   room(USES lib::freetype)               in a room's CMakeLists.txt: its .cpp files, and the libraries they use
#   room_tests()                           in a test folder: one test program, linked with its storey and those below

set(ROOMS "" CACHE STRING "Rooms to build, such as engine/base;engine/math; all of them when empty")

function(storey name)
  set_property(GLOBAL APPEND PROPERTY STOREYS ${name})
  foreach(folder ${ARGN})
    if(EXISTS ${CMAKE_SOURCE_DIR}/${name}/${folder}/CMakeLists.txt AND (NOT ROOMS OR ${name}/${folder} IN_LIST ROOMS))
      add_subdirectory(${name}/${folder})
    endif()
  endforeach()
endfunction()

function(room)
  cmake_parse_arguments(ROOM "" "" "USES;EXCEPT" ${ARGN})
  file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REPLACE "/" "_" target ${path})
  string(REGEX REPLACE "/.*" "" storey ${path})
  file(GLOB sources RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS *.cpp)
  list(REMOVE_ITEM sources "" ${ROOM_EXCEPT})
  add_library(${target} OBJECT ${sources})
  target_link_libraries(${target} PUBLIC ${ROOM_USES} Threads::Threads)
  set_property(GLOBAL APPEND PROPERTY ROOMS_${storey} ${target})
endfunction()

# Links a program with every room of the storeys up to and including the one named, and lays out its resources.
function(stand_on target top)
  add_dependencies(${target} resources)
  get_property(storeys GLOBAL PROPERTY STOREYS)
  foreach(storey ${storeys})
    get_property(rooms GLOBAL PROPERTY ROOMS_${storey})
    target_link_libraries(${target} PRIVATE ${rooms})
    if(storey STREQUAL top)
      break()
    endif()
  endforeach()
endfunction()

function(room_tests)
  cmake_parse_arguments(ROOM "" "" "EXCEPT" ${ARGN})
  file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR}/tests ${CMAKE_CURRENT_SOURCE_DIR})
  string(REPLACE "/" "_" target ${path})
  string(REGEX REPLACE "/.*" "" storey ${path})
  file(GLOB sources RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS *.cpp)
  list(REMOVE_ITEM sources "" ${ROOM_EXCEPT})
  add_executable(${target}_tests ${sources})
  stand_on(${target}_tests ${storey})
  target_link_libraries(${target}_tests PRIVATE tests_support GTest::gmock GTest::gtest)
  add_test(NAME ${path} COMMAND ${target}_tests WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
  set_tests_properties(${path} PROPERTIES TIMEOUT 300)
endfunction()
