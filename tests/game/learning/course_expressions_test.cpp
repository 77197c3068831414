/*
 * Evaluates the expressions in the course's config sheets and expects no warning, error or
 * exception in the log. The objectives, some variables and the adventure's actions are set up
 * first, because scripts refer to them. Then the sheets are gone through one by one, and the
 * variables for a sheet's goals and choices are set before its cells are evaluated.
 */
#include "game/learning/activities/objectives_model.h"
#include "game/learning/expressions/action_expression.h"
#include "game/learning/expressions/global_var_service.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;
using testing::IsEmpty;

namespace {

TEST_F(GameTest, WhatTheCourseSaysInItsScriptsCanBeEvaluated) {
    const std::filesystem::path folder = SOURCE_DIR "/assets/course/config";
    ObjectivesModel::Instance().OverrideJSON(Files::Read(folder / "objectives.json").value());
    GlobalVarService::Instance().Set("LAST_CORRECT_ANSWER", true);
    GlobalVarService::Instance().Set("LAST_INCORRECT_ANSWER_INDEX", 0);
    GlobalVarService::Instance().Set("PLAYER_NAME", std::string("Ana"));
    EEActions adventure;
    // The engine logs a warning for a name it doesn't know. What these actions do doesn't matter
    // here, so they share one handler.
    for (const char* name : {"popup", "set_global", "rewind", "ffwd", "if_input_correct", "if_global_matches"})
        adventure[name] = Bind<&ActionExpression::goto_quest>();
    ExpressionEngine::Instance().RegisterExternalActions("Adventure", Share(std::move(adventure)));
    int evaluated = 0;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const Json sheet = Json::Parse(Files::Read(file.path()).value());
        // Comparing a variable that isn't set throws, so the goals start as not done.
        for (const Json& goal : sheet["Goals"].Items())
            GlobalVarService::Instance().Set("DONE_" + goal["id"].Text(), false);
        for (const Json& element : sheet["ScriptElements"].Items())
            if (element["action_name"].Text() == "inventory_choice")
                GlobalVarService::Instance().Set("GOT_" + element["param3"].Text(), false);
        for (const char* page : {"ScriptElements", "Quest"})
            for (const Json& row : sheet[page].Items())
                for (const char* cell : {"conditional_expr", "on_complete_actions", "on_finish_actions", "param1"}) {
                    const std::string text = row[cell].Text();
                    // A plain word would make evaluate throw, and '@' marks a link, which is left
                    // out here.
                    if (!ExpressionEngine::IsExpression(text) || text.contains('@')) continue;
                    ExpressionEngine::Instance().evaluate(text, ExpressionOptions::ANY);
                    ++evaluated;
                    for (const LogLevel level : {LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
                        EXPECT_THAT(TakeLog(level), IsEmpty()) << file.path() << text;
                }
    }
    // Without this the test would pass even if no cell was found.
    EXPECT_GT(evaluated, 50);
}

}  // namespace
