# Turns the drawings into PNG files. Each image gets a canvas of its own: a small SVG file that takes in all sheets
# of shapes and shows one shape.
find_program(RSVG_CONVERT rsvg-convert REQUIRED)

# The renderer lets a file include only its neighbours, so the sheets are copied to where the canvases are.
set(easel ${CMAKE_BINARY_DIR}/drawings)
set(palette ${CMAKE_CURRENT_LIST_DIR}/palette.css)
set(includes "")
set(copies "")
foreach(sheet faces.svg bar.svg markers.svg symbols.svg words.svg)
  add_custom_command(OUTPUT ${easel}/${sheet} DEPENDS drawings/${sheet}
    COMMAND ${CMAKE_COMMAND} -E copy ${CMAKE_CURRENT_LIST_DIR}/${sheet} ${easel}/${sheet})
  list(APPEND copies ${easel}/${sheet})
  string(APPEND includes "<xi:include href='${sheet}'/>")
endforeach()

# image(<name> <width>x<height> <shape> [<class>...] [DOUBLE | PRINT] [SYMBOL <shape>] [FOLDER <folder>])
#   DOUBLE  two pixels a point, for what the program shows at half its size
#   PRINT   four pixels a point, for paper
#   SYMBOL  a second shape, where a button of the bar has room above its title
function(image name size shape)
  cmake_parse_arguments(IMAGE "DOUBLE;PRINT" "SYMBOL;FOLDER" "" ${ARGN})
  string(REGEX MATCH "^[0-9]+" width ${size})
  string(REGEX MATCH "[0-9]+$" height ${size})
  list(JOIN IMAGE_UNPARSED_ARGUMENTS " " classes)
  set(content "<use href='#${shape}'/>")
  if(IMAGE_SYMBOL)
    string(APPEND content "<use href='#${IMAGE_SYMBOL}' x='45' y='28'/>")
  endif()
  set(zoom 1)
  if(IMAGE_DOUBLE)
    set(zoom 2)
  elseif(IMAGE_PRINT)
    set(zoom 4)
  endif()
  if(NOT IMAGE_FOLDER)
    set(IMAGE_FOLDER res/desktop/sd)
  endif()

  set(canvas ${easel}/${name}.canvas.svg)
  set(png ${folder}/${IMAGE_FOLDER}/${name}.png)
  configure_file(drawings/canvas.svg.in ${canvas} @ONLY)
  add_custom_command(OUTPUT ${png} DEPENDS ${canvas} ${copies} ${palette}
    COMMAND ${CMAKE_COMMAND} -E make_directory ${folder}/${IMAGE_FOLDER}
    COMMAND ${RSVG_CONVERT} --stylesheet ${palette} --zoom ${zoom} --output ${png} ${canvas})
  set_property(GLOBAL APPEND PROPERTY LAID_OUT ${png})
endfunction()

function(bar_button stem symbol)
  image(${stem}Unselected 90x75 bar-button DOUBLE SYMBOL ${symbol})
  image(${stem}Selected 90x75 bar-button lit DOUBLE SYMBOL ${symbol})
endfunction()
