#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/render/skybox.h"
#include "engine/scene/world.h"
#include "engine/widgets/sprite.h"
#include "game/core/common_tags.h"
#include "game/presentation/displays/fade_view.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/presentation/displays/place/skybox_view.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SceneViewsTest : public ScriptTest {
public:
    SceneViewsTest() {
        dispatcher.AddListener(AdvEvent::TELEPORT_FADE_OUT_COMPLETE, Bind<&SceneViewsTest::OnDark>(this));
        dispatcher.AddListener(AdvEvent::TELEPORT_FADE_IN_COMPLETE, Bind<&SceneViewsTest::OnLight>(this));
    }
    std::vector<std::string> Faded() { return std::exchange(faded_, {}); }

private:
    void OnDark() { faded_.push_back("dark"); }
    void OnLight() { faded_.push_back("light"); }
    std::vector<std::string> faded_;
};

TEST_F(SceneViewsTest, TheScreenIsDarkWhilePeopleArePutElsewhere) {
    Object& fade = Resources::Instance().LoadTemplate("adventure/Fade")->Instantiate(&root);
    fade.Add<FadeView>();
    const Widget& dark = *fade.GetBelow<Sprite>();
    app.Step(0.02);
    EXPECT_GT(dark.FinalAlpha(), 0.9f) << "a place appears out of the dark";
    app.Run(1, 0.02);
    EXPECT_THAT(Faded(), ElementsAre("light"));
    for (int round = 0; round < 2; ++round) {
        EXPECT_EQ(dark.FinalAlpha(), 0);
        dispatcher.Dispatch(AdvEvent::TELEPORT_FADE_OUT);
        app.Run(0.1, 0.02);
        EXPECT_THAT(Faded(), IsEmpty());
        app.Run(1, 0.02);
        EXPECT_THAT(Faded(), ElementsAre("dark"));
        EXPECT_EQ(dark.FinalAlpha(), 1);
        dispatcher.Dispatch(AdvEvent::TELEPORT_FADE_IN);
        app.Run(1, 0.02);
        EXPECT_THAT(Faded(), ElementsAre("light"));
    }
}

TEST_F(SceneViewsTest, TheAdventuresSkyIsPutUpOnceItIsWhole) {
    Object::New("setup", &context).Add<SkyboxView>();
    app.Step();
    const auto sky = std::make_shared<SkyboxVO>();
    model.SetSkybox(sky);
    EXPECT_FALSE(Skybox::Current());
    for (auto& face : sky->faces) face = Texture::FromPixels(1, 1, {255, 255, 255, 255});
    dispatcher.Dispatch(AdvEvent::MODEL_SKYBOX_CHANGED);
    ASSERT_TRUE(Skybox::Current());
    EXPECT_EQ(Skybox::Current()->front, sky->GetFace(SkyboxVO::POSZ));
    EXPECT_EQ(Skybox::Current()->right, sky->GetFace(SkyboxVO::POSX));
    EXPECT_EQ(Skybox::Current()->down, sky->GetFace(SkyboxVO::NEGY));
}

TEST_F(SceneViewsTest, AThingTellsThatThePlayerWalkedIntoIt) {
    std::vector<std::string> items;
    const auto listener = Callback<void(std::string)>::Of([&](const std::string& item) { items.push_back(item); });
    dispatcher.AddListener(AdvEvent::SCRIPT_ITEM_TRIGGERED, listener);
    auto& view = Object::New("thing").Add<ScriptItemView>();
    view.itemID = "map";
    auto& foot = Object::New("foot").Add<BoxCollider>();
    view.OnEnter(foot);
    EXPECT_THAT(items, IsEmpty());
    foot.object().SetTag(CommonTags::Player);
    view.OnEnter(foot);
    view.OnEnter(foot);
    EXPECT_THAT(items, ElementsAre("map", "map"));
    dispatcher.RemoveListener(AdvEvent::SCRIPT_ITEM_TRIGGERED, listener);
}

}  // namespace
