#include "game/devtools/game_script.h"

#include "engine/app/script.h"
#include "engine/core/format.h"
#include "game/core/globals.h"
#include "game/core/shell_executer.h"

namespace game {

namespace {

constexpr int kMostFrames = 30 * 60;

void Run(engine::Script& script, const std::string& line) {
    if (line.empty()) throw engine::Script::Error("expected a command line");
    ShellExecuter::Instance().Execute(line);
    script.Frames(1);
}

void Await(engine::Script& script, const std::string& arguments) {
    const size_t blank = arguments.find(' ');
    const std::string key = arguments.substr(0, blank);
    const std::string expected = blank == std::string::npos ? "" : arguments.substr(blank + 1);
    if (key.empty()) throw engine::Script::Error("expected a key and its text");
    const auto read = [&] { return Globals::Instance().Get<std::string>(key); };
    for (int i = 0; i < kMostFrames && read() != expected; ++i) script.Frames(1);
    if (read() != expected) throw engine::Script::Error(engine::Format("it is still \"{}\"", read()));
}

}  // namespace

void AddGameSteps(engine::Script& script) {
    script.Add("run", &Run);
    script.Add("await", &Await);
}

}  // namespace game
