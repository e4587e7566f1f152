# Puts the typefaces into build/fonts: the game's own from npm, and the system's Noto for what they lack. Whatever
# can't be had is only said here; the text layout takes the next font that has a character.
set(FONTS ${CMAKE_BINARY_DIR}/fonts)
file(MAKE_DIRECTORY ${FONTS}/npm)

set(fetched ${FONTS}/npm/node_modules/.package-lock.json)  # which npm writes last
if(NOT EXISTS ${fetched})
  file(COPY ${CMAKE_SOURCE_DIR}/assets/fonts/package.json ${CMAKE_SOURCE_DIR}/assets/fonts/package-lock.json
       DESTINATION ${FONTS}/npm)
  find_program(NPM npm)
  if(NPM)
    execute_process(COMMAND ${NPM} ci --no-audit --no-fund --silent --fetch-retries=0 --fetch-timeout=10000
                    WORKING_DIRECTORY ${FONTS}/npm TIMEOUT 300 OUTPUT_QUIET ERROR_QUIET)
  endif()
endif()

function(font name file)
  if(EXISTS ${file})
    configure_file(${file} ${FONTS}/${name}.ttf COPYONLY)
  endif()
endfunction()
if(EXISTS ${fetched})
  set(scope ${FONTS}/npm/node_modules/@expo-google-fonts)
  font(HeaderLatin ${scope}/baloo-2/800ExtraBold/Baloo2_800ExtraBold.ttf)
  font(BodyLatin ${scope}/baloo-2/600SemiBold/Baloo2_600SemiBold.ttf)
  font(HeaderArabic ${scope}/baloo-bhaijaan-2/800ExtraBold/BalooBhaijaan2_800ExtraBold.ttf)
  font(BodyArabic ${scope}/baloo-bhaijaan-2/600SemiBold/BalooBhaijaan2_600SemiBold.ttf)
else()
  message(NOTICE "The game's own typefaces could not be fetched: Noto takes their place until they can.")
endif()

find_program(FC_MATCH fc-match)
foreach(pair "Sans=Noto Sans:bold" "Arabic=Noto Naskh Arabic:bold" "Devanagari=Noto Sans Devanagari:bold"
        "Symbols=Noto Sans Symbols2" "Emoji=Noto Color Emoji")
  string(REGEX MATCH "^([^=]+)=(.*)$" _ "${pair}")
  set(name ${CMAKE_MATCH_1})
  if(FC_MATCH)
    execute_process(COMMAND ${FC_MATCH} -f "%{file}" "${CMAKE_MATCH_2}" OUTPUT_VARIABLE file)
    if(file MATCHES "Noto")
      font(Noto${name} ${file})
    endif()
  endif()
endforeach()
