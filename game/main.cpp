/*
 * Starts the game from its command line, which chooses a scene or a place, a window size and
 * perhaps a script. Play checks the chosen name and the folder lock before it registers the types,
 * has the first pictures read, opens the window and loads what was asked for. Then it either runs
 * the window or plays the script, whose result becomes the exit code. Invalid arguments end with
 * 2, an exception or an unreadable script with 1.
 */
#include <algorithm>
#include <cstdio>

#include "engine/app/script.h"
#include "engine/assets/resources.h"
#include "engine/core/format.h"
#include "engine/core/frame.h"
#include "engine/files/files.h"
#include "engine/files/folder_lock.h"
#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "game/devtools/game_script.h"
#include "game/devtools/places/place_view.h"
#include "game/types.h"

namespace {

struct Arguments {
    std::string script;
    std::string scene = "Splash";
    std::string place;
    engine::Window::Options window;
    bool isValid = true;

    Arguments(int count, char** values) {
        // Arguments come in pairs of name and value. A last name without a value gets an empty
        // one, which makes the whole line invalid, just as an unknown name does.
        for (int i = 1; i < count; i += 2) {
            const std::string_view name = values[i];
            const std::string value = i + 1 < count ? values[i + 1] : "";
            if (value.empty())
                isValid = false;
            else if (name == "--script")
                script = value;
            else if (name == "--scene")
                scene = value;
            else if (name == "--place")
                place = value;
            else if (name == "--size")
                isValid &= std::sscanf(value.c_str(), "%5dx%5d", &window.width, &window.height) == 2 &&
                           window.width > 0 && window.height > 0;
            else
                isValid = false;
        }
        window.offScreen = !script.empty();
        window.title = "Bramblewick";
        window.icon = "loader/icon";
    }
};

using Pictures = engine::Task<engine::Resources::Kept>;

/// Workers read the pictures that are seen first while the window opens: those of the first scene, of the screen behind
/// everything, and of the map.
Pictures ReadFirstPictures(const std::string& scene) {
    engine::Resources& resources = engine::Resources::Instance();
    std::vector<std::string> texts;
    for (const std::string& file : {"scenes/" + scene, std::string("scenes/Loader"), std::string("map/town_map")})
        texts.push_back(resources.LoadText(file).value_or("{}"));
    return resources.ReadAhead(std::move(texts));
}
/// Long enough for the slowest start.
engine::Task<> KeepForStart(Pictures pictures) {
    // What was read is held by this local, and so until the delay below has ended.
    const auto kept = co_await pictures;
    co_await engine::Delay(60'000);
}

/// Throws what there is instead where the folder has no such file.
void Check(const char* kind, const std::string& name, const std::string& folder) {
    std::vector<std::string> names;
    // The names are compared without their extension: "town.json" counts as "town". A name without
    // a dot stays whole.
    for (const std::string& file : engine::Files::List(engine::Files::Instance().BuiltIn() + "/" + folder))
        names.push_back(file.substr(0, file.rfind('.')));
    if (std::ranges::count(names, name) == 0)
        throw std::runtime_error(
            engine::Format("There is no {} \"{}\", only {}", kind, name, engine::text::Join(names, ", ")));
}

int Play(const Arguments& arguments) {
    engine::Application application;
    // A place takes precedence: the scene's name is then neither checked nor loaded.
    if (arguments.place.empty())
        Check("scene", arguments.scene, "scenes");
    else
        Check("place", arguments.place, "course/rules");
    // Two at once would write over each other's progress and downloads.
    engine::FolderLock lock(engine::Files::Instance().Persistent());
    if (!lock.IsOurs() && !lock.Knock()) {
        std::fprintf(stderr, "The game is running already.\n");
        return 1;
    }
    game::RegisterTypes();
    KeepForStart(ReadFirstPictures(arguments.scene)).Drop();
    engine::Window window(application, arguments.window);
    // Refers to the lock and the window on this stack, so it may run only as long as Play does.
    const auto comeToFront = [&] {
        if (lock.WasKnocked()) window.Raise();
    };
    engine::FrameSteps::Add(engine::FramePhase::Input, engine::Callback<void()>::Of(comeToFront));
    if (arguments.place.empty())
        engine::World::Instance().LoadSingle(arguments.scene).Drop();
    else
        game::PlaceView::Open(arguments.place);
    if (arguments.script.empty()) {
        window.Run();
        return 0;
    }
    const auto text = engine::Files::Read(arguments.script);
    if (!text) {
        std::fprintf(stderr, "There is no script \"%s\"\n", arguments.script.c_str());
        return 1;
    }
    engine::Script script(application, window);
    game::AddGameSteps(script);
    return script.Play(*text, arguments.script);
}

}  // namespace

int main(int count, char** values) {
    const Arguments arguments(count, values);
    if (!arguments.isValid) {
        std::fprintf(stderr, "play [--script FILE] [--size WIDTHxHEIGHT] [--scene NAME] [--place NAME]\n");
        return 2;
    }
    // Check reports an unknown scene or place by throwing; its message, with the names there are,
    // is printed here.
    try {
        return Play(arguments);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
