# A step of the installation that the end of CMakeLists.txt describes. It puts beside the client what not every Linux has: fonts and libraries.
cmake_policy(VERSION 3.25)

# Graphics, sound and the C library come from the system, with what these use themselves: a second, older copy would keep the system's
# drivers from working.
set(of_the_system "^(ld-linux.*|lib(c|m|dl|rt|pthread|resolv|gcc_s|stdc\\+\\+|z|zstd|expat|GL.*|EGL|drm|gbm|X11|X11-xcb|xcb|xcb-dri3\
|wayland-client|wayland-server|asound|pulse.*|dbus-1))\\.so")

file(READ ${CMAKE_CURRENT_LIST_DIR}/../src/ui/theme.xml theme)
string(REGEX MATCHALL "[A-Za-z0-9-]+\\.tt[cf]" fonts "${theme}")
list(REMOVE_DUPLICATES fonts)
foreach(font ${fonts})
    file(GLOB_RECURSE files /usr/share/fonts/${font})
    file(INSTALL ${files} DESTINATION ${CMAKE_INSTALL_PREFIX}/content/app/fonts)
endforeach()

# The client loads these while it runs: the first two, and with them the rest of their family, when it shows its first film, and SDL 3 at
# the start, if the system's SDL 2 is only a layer above it.
file(GLOB loaded_libraries ${system_libraries}/libavformat.so.* ${system_libraries}/libswscale.so.* ${system_libraries}/libSDL3.so.*)
file(GET_RUNTIME_DEPENDENCIES EXECUTABLES ${CMAKE_INSTALL_PREFIX}/client LIBRARIES ${loaded_libraries} PRE_EXCLUDE_REGEXES ${of_the_system} libzvbi
    RESOLVED_DEPENDENCIES_VAR libraries)
file(INSTALL ${loaded_libraries} ${libraries} DESTINATION ${CMAKE_INSTALL_PREFIX}/lib FOLLOW_SYMLINK_CHAIN)

# Each finds the others beside itself.
file(GLOB libraries ${CMAKE_INSTALL_PREFIX}/lib/*)
execute_process(COMMAND patchelf --set-rpath "$ORIGIN" ${libraries} COMMAND_ERROR_IS_FATAL ANY)

# Their licences come along, as these ask for it. Many texts refer to those in common-licenses.
file(GLOB packed ${CMAKE_INSTALL_PREFIX}/lib/* ${CMAKE_INSTALL_PREFIX}/content/app/fonts/*)
list(TRANSFORM packed REPLACE ".*/" "*/")
execute_process(COMMAND dpkg -S ${packed} OUTPUT_VARIABLE owners ERROR_QUIET)
string(REGEX MATCHALL "[^\n]+" packages "${owners}")
list(TRANSFORM packages REPLACE "[:,].*" "")
list(FILTER packages EXCLUDE REGEX " ") # lines about diverted files name no package
list(REMOVE_DUPLICATES packages)
if(packages)
    list(APPEND packages libglm-dev) # it is compiled into the client
    file(INSTALL /usr/share/common-licenses DESTINATION ${CMAKE_INSTALL_PREFIX}/licences)
    execute_process(COMMAND dpkg-query -W -f "\${source:Package} \${source:Version}\n" ${packages} COMMAND sort -u
        OUTPUT_FILE ${CMAKE_INSTALL_PREFIX}/licences/sources.txt COMMAND_ERROR_IS_FATAL ANY)
else()
    message(WARNING "dpkg doesn't tell which packages the libraries and fonts are from, so the archive lacks their licences")
endif()
foreach(package ${packages})
    file(COPY_FILE /usr/share/doc/${package}/copyright ${CMAKE_INSTALL_PREFIX}/licences/${package}.txt) # follows links
endforeach()
# The music is played on these instruments, whose notices have to go wherever they go.
file(INSTALL ${CMAKE_CURRENT_LIST_DIR}/music/musescore-general-soundfont-small.txt DESTINATION ${CMAKE_INSTALL_PREFIX}/licences)

# libavcodec needs libzvbi, which decodes teletext and is under the GPL 2 only. That excludes the licences of readline and OpenSSL, and no film
# has teletext: an empty library takes its place.
execute_process(WORKING_DIRECTORY ${CMAKE_INSTALL_PREFIX}/lib COMMAND_ERROR_IS_FATAL ANY COMMAND sh -c [[
    nm -D libavcodec.so.* | sed -n 's/^ *U \(_*vbi_.*\)/void* \1(void) { return 0; }/p' | sort -u |
        "$0" -shared -nostdlib -x c - -fuse-ld=lld -Wl,-soname,libzvbi.so.0 -o libzvbi.so.0]] ${compiler})
