# cmake -DFOLDER=... -DSEES=room;... [-DNEVER=header;...] -P CheckIncludes.cmake
# Fails when a file below FOLDER includes one of our headers from outside the rooms that it sees.
cmake_minimum_required (VERSION 3.22)
get_filename_component (source ${CMAKE_CURRENT_LIST_DIR}/../source ABSOLUTE)
list (JOIN SEES "|" rooms)
list (JOIN SEES ", " names)

file (GLOB_RECURSE files ${FOLDER}/*.cpp ${FOLDER}/*.h)
foreach (file ${files})
    file (STRINGS ${file} lines REGEX "^[ \t]*#[ \t]*include")
    foreach (line ${lines})
        string (REGEX REPLACE "^[^\"<]*[\"<]([^\">]*).*" "\\1" header "${line}")
        if (header IN_LIST NEVER)
            message (SEND_ERROR "${file} includes ${header}: this room is handed what it needs instead.")
        elseif (header MATCHES "\\.\\./" OR (EXISTS ${source}/${header} AND NOT header MATCHES "^(${rooms})/"))
            message (SEND_ERROR "${file} includes ${header}, but this room may use only ${names}.")
        endif()
    endforeach()
endforeach()
