/*
 * Checks that the effects of the interface have their sounds. The first test works on the asset
 * files alone: each entry of the sound list must have its .ogg file, and the things that
 * EffectView and EffectClip name in the JSON assets must be in the list. The others switch on an
 * object that holds such a component and look at what reaches the audio mix or the AudioSource.
 */
#include "game/ui/effect_sounds.h"

#include <regex>

#include "engine/assets/resources.h"
#include "engine/audio/audio.h"
#include "engine/core/json.h"
#include "game/ui/effect_view.h"
#include "tests/support/game_test.h"

using namespace engine;
using namespace game;

namespace {

using EffectSoundsTest = GameTest;

TEST_F(EffectSoundsTest, TheListHasASoundForAllThatScreensName) {
    const std::filesystem::path assets = SOURCE_DIR "/assets";
    const Json list = Json::Parse(*Files::Read(assets / "sound/interface.json"));
    for (const auto& [thing, sound] : list.Members())
        EXPECT_TRUE(std::filesystem::exists(assets / "sound/effects" / (sound.Text() + ".ogg"))) << thing;
    // Group 2 is the thing's name. A match needs "thing" to follow "type" directly, with nothing
    // but white space after the comma.
    const std::regex named(R"re("type": "Effect(View|Clip)",\s*"thing": "([^"]*)")re");
    size_t count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(assets)) {
        if (entry.path().extension() != ".json") continue;
        const std::string text = *Files::Read(entry.path());
        for (std::sregex_iterator at(text.begin(), text.end(), named); at != std::sregex_iterator(); ++at, ++count)
            EXPECT_TRUE(list.Has((*at)[2].str())) << entry.path() << " names " << (*at)[2];
    }
    // Without a single match the loop above would pass and prove nothing.
    EXPECT_GT(count, 0u);
}

TEST_F(EffectSoundsTest, AStampIsHeardWhenItComesDown) {
    globals.Set("prefs.sfxEnabled", true);
    Audio::Instance().KeepMix();
    Object& stamp = Object::NewInactive("Stamp");
    stamp.Add<EffectView>().thing = "stamp";
    const auto isHeard = [&] {
        app.Run(0.2);
        // An empty mix counts as silence too, since any_of finds nothing in it.
        return std::ranges::any_of(Audio::Instance().TakeMix(), [](float sample) { return sample != 0; });
    };
    EXPECT_FALSE(isHeard());
    stamp.SetActive(true);
    EXPECT_TRUE(isHeard());
}

TEST_F(EffectSoundsTest, AViewGetsTheClipThatItPlays) {
    Object& star = Object::NewInactive("Star");
    auto& source = star.Add<AudioSource>();
    star.Add<EffectClip>().thing = "first star";
    star.SetActive(true);
    ASSERT_NE(source.Clip(), nullptr);
    EXPECT_EQ(source.Clip(), Resources::Instance().LoadClip("sound/effects/star_1"));
}

}  // namespace
