#include "engine/particles/particles.h"
#include "engine/scene/world.h"
#include "game/presentation/effects/fx_auto_destroy.h"
#include "game/presentation/effects/fx_connect_dots.h"
#include "game/presentation/effects/fx_fountain_control.h"
#include "game/presentation/effects/fx_particles_lerp_to_point.h"
#include "game/presentation/effects/fx_sparkle.h"
#include "game/presentation/effects/fx_spawn.h"
#include "game/presentation/effects/utility_simple_uv_scroll.h"
#include "tests/game/ui/views_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class EffectsTest : public ViewsTest {
public:
    /// Inactive, to be given fields.
    template <class Effect>
    static Effect& New(std::string_view name = "effect") {
        return Object::NewInactive(name).Add<Effect>();
    }
    static ParticleSystem& Particles(Object& object) {
        auto& particles = object.Add<ParticleSystem>();
        particles.duration = 0.5f;
        particles.life = {0.5f, 0.5f};
        return particles;
    }
};

TEST_F(EffectsTest, AnEffectGoesWhenNothingIsLeftOfIt) {
    auto& alone = New<FX_AutoDestroy>("alone");
    alone.object().SetActive(true);
    auto& burning = New<FX_AutoDestroy>("burning");
    Particles(Object::New("sparks", &burning.object()));
    burning.object().SetActive(true);
    auto& hidden = New<FX_AutoDestroy>("hidden");
    hidden.setInactive = true;
    hidden.deleteWhenDone = false;
    Object& place = hidden.object();
    place.SetActive(true);
    app.Run(0.1, 0.02);
    EXPECT_FALSE(World::Instance().FindByName("alone"));
    EXPECT_TRUE(World::Instance().FindByName("burning"));
    EXPECT_FALSE(place.IsActive());
    app.Run(1.2, 0.02);
    EXPECT_FALSE(World::Instance().FindByName("burning"));
}

TEST_F(EffectsTest, ParticlesGoFromDotToDot) {
    auto& effect = New<FX_ConnectDots>();
    ParticleSystem& particles = Particles(effect.object());
    Object &one = Object::New("one"), &two = Object::New("two");
    one.SetPosition({4, 0, 0});
    two.SetPosition({4, 4, 0});
    effect.dots = {one, two};
    effect.distance = {4, 4};
    effect.speed = 2;
    effect.numOfLoops = 2;
    effect.object().SetActive(true);
    app.Run(1, 0.01);
    EXPECT_NEAR(effect.object().Position().x, 2, 0.1);
    EXPECT_TRUE(particles.loop);
    app.Run(2, 0.01);
    EXPECT_NEAR(effect.object().Position().y, 2, 0.1);
    app.Run(2, 0.01);
    EXPECT_NEAR(effect.object().Position().y, 2, 0.1) << "the second round begins at the last dot";
    EXPECT_FALSE(effect.isDone);
    app.Run(3.2, 0.01);
    EXPECT_TRUE(effect.isDone);
    EXPECT_FALSE(particles.loop);
}

TEST_F(EffectsTest, FountainsStartInARow) {
    struct Case {
        float delay;
        int skip;
        bool reverse;
        std::vector<std::string> first, all;
    };
    for (const Case& c : {Case{0.5f, 2, false, {"0"}, {"0", "2", "4"}}, Case{0.5f, 2, true, {"4"}, {"0", "2", "4"}},
                          Case{0, 0, true, {"0", "1", "2", "3", "4"}, {"0", "1", "2", "3", "4"}},
                          Case{-1, 1, false, {}, {}}}) {
        auto& row = New<FX_FountainControl>();
        for (const char* name : {"0", "1", "2", "3", "4"})
            Particles(Object::NewInactive(name, &row.object()));
        row.delayInterval = c.delay;
        row.skipFounts = c.skip;
        row.reversePlay = c.reverse;
        row.playEvery = 2;
        const auto shown = [&] {
            std::vector<std::string> names;
            for (const Object* fountain : row.object().Children())
                if (fountain->IsActiveSelf()) names.push_back(fountain->Name());
            return names;
        };
        row.object().SetActive(true);
        app.Step(0.02);
        EXPECT_EQ(shown(), c.first);
        app.Run(1.6, 0.02);
        EXPECT_EQ(shown(), c.all);
        for (Object* fountain : row.object().Children()) fountain->SetActive(false);
        // Two seconds after the run's end, which may be half a second after the last one.
        app.Run(1, 0.02);
        if (c.delay > 0) EXPECT_THAT(shown(), IsEmpty());
        app.Run(2.5, 0.02);
        EXPECT_EQ(shown(), c.all);
        DestroyNow(&row.object());
    }
}

TEST_F(EffectsTest, ParticlesGather) {
    auto& effect = New<FX_Particles_LerpToPoint>();
    ParticleSystem& particles = Particles(effect.object());
    particles.life = {9, 9};
    particles.speed = {0, 0};
    Object& target = Object::New("target");
    target.SetPosition({0, 7, 0});
    effect.lerpTarget = target;
    effect.pauseB4Lerp = 0.6f;
    effect.object().SetActive(true);
    app.Run(0.55, 0.05);
    ASSERT_GT(particles.Count(), 2u);
    EXPECT_LT(particles.Positions()[0].y, 1);
    app.Run(1.5, 0.05);
    for (const Vec3& position : particles.Positions()) EXPECT_NEAR(position.y, 7, 0.01);
    auto& lost = New<FX_Particles_LerpToPoint>();
    Particles(lost.object());
    lost.object().SetActive(true);
    app.Step();
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("FX has no set LerpTarget!"));
}

TEST_F(EffectsTest, ASparkleKeepsTheSizeThatItsButtonHadFirst) {
    Widget& button = Make("button");
    auto& sparkle = New<FX_Sparkle>();
    sparkle.button = button.object();
    sparkle.object().SetActive(true);
    const Vec3 scale = sparkle.object().LocalScale();
    EXPECT_NEAR(scale.x / scale.y, 4, 1e-3);
    button.SetSize(100, 100);
    sparkle.object().SetActive(false);
    sparkle.object().SetActive(true);
    EXPECT_EQ(sparkle.object().LocalScale(), scale);
}

TEST_F(EffectsTest, AnEffectComesAndGoesWithWhoMakesIt) {
    auto& source = New<FX_SpawnFXOnEnable>();
    source.object().SetPosition({1, 2, 3});
    source.object().SetActive(true);
    EXPECT_THAT(TakeLog(LogLevel::Error), ElementsAre("Missing FX assignment!"));
    source.object().SetActive(false);
    source.fxToSpawn = Template::Read(R"({"name": "spark"})", "spark");
    source.object().SetActive(true);
    ASSERT_TRUE(World::Instance().FindByName("spark"));
    EXPECT_EQ(World::Instance().FindByName("spark")->Position(), Vec3(1, 2, 3));
    source.object().SetActive(false);
    app.Step();
    EXPECT_FALSE(World::Instance().FindByName("spark"));
}

TEST_F(EffectsTest, TexturesMoveAcrossTheSurface) {
    Object& water = Object::New("water");
    auto& renderer = water.Add<MeshRenderer>();
    const auto shared = std::make_shared<Material>();
    renderer.materials = {shared};
    auto& scroll = water.Add<UtilitySimpleUVScroll>();
    scroll.mainScrollRate = {0.1f, 0};
    app.Run(2, 0.1);
    EXPECT_NEAR(renderer.materials[0]->GetPlacement("texture").offset.x, 0.2f, 0.011);
    EXPECT_EQ(renderer.materials[0]->GetPlacement("_BumpMap").offset, Vec2());
    EXPECT_EQ(shared->GetPlacement("texture").offset, Vec2()) << "others have it too";
}

}  // namespace
