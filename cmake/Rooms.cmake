# A storey is a top folder; a room is a folder in it and one object library.
#
#   storey(engine base math ...)           adds its rooms, from the bottom up
#   room(USES lib::freetype)               in a room's CMakeLists.txt: its .cpp files, and the libraries they use
#   room(ON_REQUEST USES lib::bullet)      a room that is linked only into the programs that ask for it
#   ask_for(program engine/physics ...)    links a program with such rooms
#   room_tests()                           in a test folder: one test program, linked with its storey and those below
#   room_tests(WITH engine/physics USES lib::lzf)   and with rooms on request beside its own, and with libraries

set(ROOMS "" CACHE STRING "Rooms to build, such as engine/base;engine/math; all of them when empty")

function(storey name)
  set_property(GLOBAL APPEND PROPERTY STOREYS ${name})
  foreach(folder ${ARGN})
    if(NOT ROOMS OR ${name}/${folder} IN_LIST ROOMS)
      add_subdirectory(${name}/${folder})
    endif()
  endforeach()
endfunction()

function(room)
  cmake_parse_arguments(ROOM "ON_REQUEST" "" "USES;EXCEPT" ${ARGN})
  file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REPLACE "/" "_" target ${path})
  string(REGEX REPLACE "/.*" "" storey ${path})
  file(GLOB sources RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS *.cpp)
  list(REMOVE_ITEM sources "" ${ROOM_EXCEPT})
  add_library(${target} OBJECT ${sources})
  target_link_libraries(${target} PUBLIC ${ROOM_USES} Threads::Threads)
  if(ROOM_ON_REQUEST)
    set_property(GLOBAL APPEND PROPERTY ROOMS_ON_REQUEST ${target})
  else()
    set_property(GLOBAL APPEND PROPERTY ROOMS_${storey} ${target})
  endif()
endfunction()

# As in stand_on, a room that ROOMS leaves out is passed over.
function(ask_for target)
  get_property(on_request GLOBAL PROPERTY ROOMS_ON_REQUEST)
  foreach(path ${ARGN})
    string(REPLACE "/" "_" room ${path})
    if(room IN_LIST on_request)
      target_link_libraries(${target} PRIVATE ${room})
    endif()
  endforeach()
endfunction()

# Links a program with the rooms of the storeys up to and including the one named, except those on request, and
# lays out its resources.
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
  cmake_parse_arguments(ROOM "" "" "EXCEPT;WITH;USES" ${ARGN})
  file(RELATIVE_PATH path ${CMAKE_SOURCE_DIR}/tests ${CMAKE_CURRENT_SOURCE_DIR})
  string(REPLACE "/" "_" target ${path})
  string(REGEX REPLACE "/.*" "" storey ${path})
  file(GLOB sources RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CONFIGURE_DEPENDS *.cpp)
  list(REMOVE_ITEM sources "" ${ROOM_EXCEPT})
  add_executable(${target}_tests ${sources})
  stand_on(${target}_tests ${storey})
  ask_for(${target}_tests ${path} ${ROOM_WITH})
  target_link_libraries(${target}_tests PRIVATE ${ROOM_USES} tests_support GTest::gmock GTest::gtest)
  add_test(NAME ${path} COMMAND ${target}_tests WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
  set_tests_properties(${path} PROPERTIES TIMEOUT 900)
endfunction()
