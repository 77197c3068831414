# Runs the game without a screen, with a data folder that the tests of one folder share.
function(add_play_test NAME FOLDER)
    add_test(NAME play_${NAME} COMMAND ${ARGN} WORKING_DIRECTORY ${FOLDER})
    set_tests_properties(play_${NAME} PROPERTIES ENVIRONMENT XDG_DATA_HOME=${FOLDER}/data
        FAIL_REGULAR_EXPRESSION "\\[(error|exception)\\]" TIMEOUT 900
        # They take longest, one after another: these begin first.
        COST 100)
endfunction()
# Each of these runs once the ones before it have passed.
function(run_in_order)
    foreach(TEST ${ARGN})
        if(BEFORE)
            set_tests_properties(play_${BEFORE} PROPERTIES FIXTURES_SETUP after_${BEFORE})
            set_tests_properties(play_${TEST} PROPERTIES FIXTURES_REQUIRED after_${BEFORE})
        endif()
        set(BEFORE ${TEST})
    endforeach()
endfunction()

set(PLAY_TESTS ${CMAKE_BINARY_DIR}/play_tests)
foreach(PLAYER es ar map adventure astray menus people killed console restless stray lesson questions spoken_answers qa
        segments unheard_missing unheard_dies unheard_hangs unheard_lesson)
    file(MAKE_DIRECTORY ${PLAY_TESTS}/${PLAYER})
    add_play_test(clean_${PLAYER} ${PLAY_TESTS}/${PLAYER} ${CMAKE_COMMAND} -E rm -rf data)
endforeach()
# A first run and the one after it, in two languages.
foreach(LANGUAGE es ar)
    foreach(RUN first_run second_run)
        configure_file(tests/play/${RUN}.play ${PLAY_TESTS}/${LANGUAGE}/${RUN}.play @ONLY)
        add_play_test(${RUN}_${LANGUAGE} ${PLAY_TESTS}/${LANGUAGE} play --script ${RUN}.play)
    endforeach()
endforeach()
# The same player goes a learner's whole way, and finds it all in the next run.
foreach(RUN learner learner_again)
    add_play_test(${RUN} ${PLAY_TESTS}/es play --script ${CMAKE_SOURCE_DIR}/tests/play/${RUN}.play)
endforeach()
# From the map into an adventure, to its end and back.
add_play_test(map ${PLAY_TESTS}/map play --script ${CMAKE_SOURCE_DIR}/tests/play/map.play)
# An adventure logs errors for what a build without servers hasn't got.
set_tests_properties(play_map PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
# A whole adventure as a learner plays it, in two runs.
foreach(RUN adventure adventure_again)
    add_play_test(${RUN} ${PLAY_TESTS}/adventure play --script ${CMAKE_SOURCE_DIR}/tests/play/${RUN}.play)
    set_tests_properties(play_${RUN} PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]|doesn't hold")
endforeach()
add_play_test(adventure_astray ${PLAY_TESTS}/astray play --script ${CMAKE_SOURCE_DIR}/tests/play/adventure_astray.play)
set_tests_properties(play_adventure_astray PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]|doesn't hold")
# Through the menus, and again: the settings are there.
foreach(RUN menus menus_again)
    add_play_test(${RUN} ${PLAY_TESTS}/menus play --script ${CMAKE_SOURCE_DIR}/tests/play/${RUN}.play)
endforeach()
# Its adventure logs an error for the account that nobody is signed in to.
set_tests_properties(play_menus_again PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
# In the console somebody makes mistakes.
add_play_test(console ${PLAY_TESTS}/console play --script ${CMAKE_SOURCE_DIR}/tests/play/console.play)
set_tests_properties(play_console PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
# What testers have, and the game's own check of how A/B segments are chosen.
add_play_test(qa ${PLAY_TESTS}/qa play --script ${CMAKE_SOURCE_DIR}/tests/play/qa.play)
set_tests_properties(play_qa PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
add_play_test(segments ${PLAY_TESTS}/segments play --scene DemoSegments
    --script ${CMAKE_SOURCE_DIR}/tests/play/segments.play)
set_tests_properties(play_segments PROPERTIES FAIL_REGULAR_EXPRESSION "\\[(error|exception)\\]|: False"
    PASS_REGULAR_EXPRESSION "UserID1Test: True")
add_play_test(questions ${PLAY_TESTS}/questions play --script ${CMAKE_SOURCE_DIR}/tests/play/questions.play)
foreach(RUN restless stray)
    add_play_test(${RUN} ${PLAY_TESTS}/${RUN} play --script ${CMAKE_SOURCE_DIR}/tests/play/${RUN}.play)
    set_tests_properties(play_${RUN} PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
endforeach()
# Spoken into the microphone.
set(VOICES ${CMAKE_SOURCE_DIR}/assets/sound/voices)
foreach(RUN lesson spoken_answers)
    configure_file(tests/play/${RUN}.play ${PLAY_TESTS}/${RUN}/${RUN}.play @ONLY)
    add_play_test(${RUN} ${PLAY_TESTS}/${RUN} play --script ${RUN}.play)
    run_in_order(clean_${RUN} ${RUN})
endforeach()
# And heard by nobody.
foreach(HOW missing dies hangs)
    add_play_test(unheard_${HOW} ${PLAY_TESTS}/unheard_${HOW} ${CMAKE_SOURCE_DIR}/tests/play/unheard $<TARGET_FILE:play>
        ${HOW} ${CMAKE_SOURCE_DIR}/tests/play/unheard.play)
    run_in_order(clean_unheard_${HOW} unheard_${HOW})
    set_tests_properties(play_unheard_${HOW} PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
endforeach()
add_play_test(unheard_lesson ${PLAY_TESTS}/unheard_lesson ${CMAKE_SOURCE_DIR}/tests/play/unheard $<TARGET_FILE:play>
    missing ${CMAKE_SOURCE_DIR}/tests/play/unheard_lesson.play)
run_in_order(clean_unheard_lesson unheard_lesson)
set_tests_properties(play_unheard_lesson PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
# The first day of a summer, for somebody who has installed the game; the tool of that name plays it to its end.
set(LANGUAGE es)
set(SIZE "640 360")
file(MAKE_DIRECTORY ${PLAY_TESTS}/summer)
configure_file(tests/play/summer.play ${PLAY_TESTS}/summer/summer.play @ONLY)
add_play_test(clean_summer ${PLAY_TESTS}/summer ${CMAKE_COMMAND} -E rm -rf data installed)
set(INSTALLATION ${PLAY_TESTS}/summer/installed)
add_play_test(install ${PLAY_TESTS}/summer ${CMAKE_COMMAND} --install ${CMAKE_BINARY_DIR} --prefix ${INSTALLATION})
add_play_test(summer ${PLAY_TESTS}/summer ${INSTALLATION}/bin/bramblewick --script summer.play)
set_tests_properties(play_summer PROPERTIES FAIL_REGULAR_EXPRESSION "\\[exception\\]")
run_in_order(clean_summer install summer)
# Some of what the tool of that name measures.
add_test(NAME hear COMMAND hear 40)
add_play_test(people ${PLAY_TESTS}/people play --scene DemoPeople --script ${CMAKE_SOURCE_DIR}/tests/play/people.play)
add_play_test(killed ${PLAY_TESTS}/killed ${CMAKE_SOURCE_DIR}/tests/play/killed $<TARGET_FILE:play> ../es/first_run.play
    ${CMAKE_SOURCE_DIR}/tests/play/after_kill.play)
run_in_order(clean_es first_run_es second_run_es learner learner_again)
run_in_order(clean_ar first_run_ar second_run_ar)
run_in_order(clean_map map)
run_in_order(clean_adventure adventure adventure_again)
run_in_order(clean_astray adventure_astray)
run_in_order(clean_menus menus menus_again)
run_in_order(clean_people people)
run_in_order(clean_console console)
run_in_order(clean_qa qa)
run_in_order(clean_segments segments)
run_in_order(clean_killed killed)
run_in_order(clean_questions questions)
run_in_order(clean_restless restless)
run_in_order(clean_stray stray)
