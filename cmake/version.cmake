# Writes what build this is into FOLDER, as resources of the game: cmake -DSOURCE=… -DFOLDER=… -P version.cmake
file(READ ${SOURCE}/VERSION VERSION)
file(WRITE ${FOLDER}/g_version "${VERSION}")
set(NAMES date commit)
set(PATTERNS %cs %h)
foreach(NAME PATTERN IN ZIP_LISTS NAMES PATTERNS)
    execute_process(COMMAND git -C ${SOURCE} log -1 --format=${PATTERN}
        OUTPUT_VARIABLE TEXT RESULT_VARIABLE FAILED ERROR_QUIET)
    if(FAILED)
        set(TEXT unknown)
    endif()
    file(WRITE ${FOLDER}/g_${NAME} "${TEXT}")
endforeach()
