# Brings the media library into the build folder, from the committed lock file, and writes its
# messages there as .proto files.
#   cmake -DLOCK=<folder of package.json> -DWORK=<scratch> -DTO=<folder> -DMESSAGES=<folder>
#         -DSTAMP=<file> -P fetch.cmake
set(bindings @livekit/rtc-ffi-bindings)
# The newest that is published; the messages of later libraries are the same.
set(bindings_version 0.12.76)
set(bindings_sha512
  41c0b689a89ef12f1ee62fe26a6f440603cdfad6f1c68d22ff3b3755032d5240d4b78e98a3cad55341ad84992f41911f8ce6e746e909bffef083deee9f0d7ab4)

file(MAKE_DIRECTORY ${WORK} ${TO})
file(COPY ${LOCK}/package.json ${LOCK}/package-lock.json DESTINATION ${WORK})

function(run)
  execute_process(COMMAND ${ARGN} WORKING_DIRECTORY ${WORK}
    RESULT_VARIABLE failed OUTPUT_QUIET ERROR_VARIABLE reason)
  if(failed)
    message(FATAL_ERROR "The media library could not be fetched, and nothing is built without its "
      "messages. Is there a network?\n${reason}")
  endif()
endfunction()

run(npm ci --ignore-scripts --no-audit --no-fund --fetch-retries=1)

# The package of the field lists wants the libraries of all platforms beside it: it is taken alone.
run(npm pack --silent ${bindings}@${bindings_version})
set(archive ${WORK}/livekit-rtc-ffi-bindings-${bindings_version}.tgz)
file(SHA512 ${archive} found)
if(NOT found STREQUAL bindings_sha512)
  file(REMOVE ${archive})
  message(FATAL_ERROR "${bindings} ${bindings_version} is not the package that was expected")
endif()
file(ARCHIVE_EXTRACT INPUT ${archive} DESTINATION ${WORK}/unpacked)
file(COPY ${WORK}/unpacked/package/ DESTINATION ${WORK}/node_modules/${bindings})
run(node ${CMAKE_CURRENT_LIST_DIR}/messages.js ${WORK} ${MESSAGES})

file(GLOB library ${WORK}/node_modules/@livekit/*/*.node)
configure_file(${library} ${TO}/media_client.node COPYONLY)
file(TOUCH ${STAMP})
