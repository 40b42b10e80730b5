# Brings the media client's shared object into the build folder, from the committed lock file.
# Without a network the build goes on: the program then says that meetings are not available.
#   cmake -DLOCK=<folder of package.json> -DWORK=<scratch> -DTO=<folder> -DSTAMP=<file> -P fetch.cmake
file(MAKE_DIRECTORY ${WORK} ${TO})
file(COPY ${LOCK}/package.json ${LOCK}/package-lock.json DESTINATION ${WORK})
find_program(NPM npm)
if(NPM)
  execute_process(COMMAND ${NPM} ci --ignore-scripts --no-audit --no-fund --fetch-retries=1
    WORKING_DIRECTORY ${WORK} RESULT_VARIABLE failed OUTPUT_QUIET ERROR_VARIABLE reason)
endif()
file(GLOB library ${WORK}/node_modules/@livekit/*/*.node)
if(failed OR NOT library)
  message(WARNING "The media library could not be fetched; meetings will not be available. ${reason}")
  return()
endif()
configure_file(${library} ${TO}/media_client.node COPYONLY)
file(TOUCH ${STAMP})
