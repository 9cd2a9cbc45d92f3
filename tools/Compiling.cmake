# What keeps builds short: a compiler cache, precompiled standard headers, and sources compiled in batches.

find_program(CCACHE ccache)
if(CCACHE)
  # Work trees side by side share what they compile: paths count relative to the project.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
      CCACHE_PCH_EXTSUM=true CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=true CCACHE_DEPEND=true ${CCACHE})
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
  # Without the header's own path, which CMake would add and the cache would count.
  set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Xclang -include-pch -Xclang <PCH_FILE>)
endif()

# For the cache, a precompiled header counts by what it is made from, not by its bytes.
function(precompile target)
  target_precompile_headers(${target} PRIVATE <engine/core/Precompiled.h> ${ARGN})
  file(SHA256 ${CMAKE_SOURCE_DIR}/engine/core/Precompiled.h sum)
  foreach(ending gch pch)
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.${ending}.sum
         CONTENT "${sum} ${CMAKE_CXX_COMPILER_VERSION} ${ARGN}")
  endforeach()
endfunction()
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS engine/core/Precompiled.h)

# Adds sources to a target so that a few of one folder are compiled together, which halves the time: they share their
# headers and templates. So what a source keeps private must have a name that no other source of its folder uses.
set(FLUMEWAY_BATCH 8 CACHE STRING "How many sources are compiled together at most; 1 shows a forgotten include")
function(add_batched target)
  set(folders)
  foreach(source ${ARGN})
    file(RELATIVE_PATH source ${CMAKE_SOURCE_DIR} ${source})
    cmake_path(GET source PARENT_PATH folder)
    list(APPEND folders ${folder})
    list(APPEND in_${folder} "#include \"${source}\"\n")
  endforeach()
  list(REMOVE_DUPLICATES folders)
  foreach(folder ${folders})
    list(LENGTH in_${folder} count)
    math(EXPR batches "(${count} + ${FLUMEWAY_BATCH} - 1) / ${FLUMEWAY_BATCH}")
    foreach(number RANGE 1 ${batches})
      math(EXPR first "${count} * (${number} - 1) / ${batches}")
      math(EXPR size "${count} * ${number} / ${batches} - ${first}")
      list(SUBLIST in_${folder} ${first} ${size} lines)
      list(JOIN lines "" text)
      set(batch ${CMAKE_BINARY_DIR}/batches/${target}/${folder}/${number}.cpp)
      file(CONFIGURE OUTPUT ${batch} CONTENT "${text}")
      target_sources(${target} PRIVATE ${batch})
    endforeach()
  endforeach()
endfunction()
