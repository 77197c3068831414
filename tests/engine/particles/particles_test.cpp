/*
 * Checks how long particle effects live and where their particles are. Each test sets up an
 * inactive effect, activates it to make it play and then moves time on in steps of 0.1 seconds, so
 * that the counts can be worked out from rate, bursts and life.
 */
#include "engine/particles/particles.h"

#include "tests/support/engine_test.h"

using namespace engine;

namespace {

class ParticlesTest : public EngineTest {
public:
    ParticlesTest() {
        particles.rate = 10;
        particles.duration = 0.5f;
        particles.life = {0.3f, 0.3f};
        particles.speed = {0, 0};
    }
    Object& effect = Object::NewInactive("effect");
    ParticleSystem& particles = effect.Add<ParticleSystem>();
};

TEST_F(ParticlesTest, AnEffectPlaysWhenItAppearsAndDiesByItself) {
    particles.bursts = {{0, 7}, {0.4f, 3}};
    EXPECT_FALSE(particles.Alive());
    // The second round has to give the same numbers, so activating the effect again must start it
    // afresh.
    for (int time = 0; time < 2; ++time) {
        effect.SetActive(true);
        EXPECT_TRUE(particles.Alive());
        app.Step(0.1);
        // The burst of 7 at time 0 and one from the rate of 10 a second.
        EXPECT_EQ(particles.Count(), 8u);
        app.Run(0.3, 0.1);
        EXPECT_EQ(particles.Count(), 3u);  // the first ones have gone
        app.Run(0.3, 0.1);
        EXPECT_FALSE(particles.IsPlaying());
        EXPECT_TRUE(particles.Alive());
        app.Run(0.2, 0.1);
        EXPECT_FALSE(particles.Alive());
        effect.SetActive(false);
    }
}

TEST_F(ParticlesTest, OneThatLoopsGoesOnUntilToldNotTo) {
    particles.loop = true;
    ParticleSystem& below = Object::New("below", &effect).Add<ParticleSystem>();
    below.duration = 0.1f;
    below.life = {5, 5};
    effect.SetActive(true);
    app.Run(3, 0.1);
    EXPECT_TRUE(particles.IsPlaying());
    particles.loop = false;
    app.Run(1, 0.1);
    // Without the effects below it, this one is over. The child's particles live 5 seconds and
    // only 4 have passed, so the check that includes them still holds.
    EXPECT_FALSE(particles.Alive(false));
    EXPECT_TRUE(particles.Alive());
    app.Run(2, 0.1);
    EXPECT_FALSE(particles.Alive());
}

TEST_F(ParticlesTest, PositionsAreInTheWorldWhereverTheParticlesLive) {
    particles.life = {9, 9};
    particles.extent = {};
    for (const bool local : {true, false}) {
        particles.local = local;
        effect.SetLocalPosition({1, 2, 3});
        effect.SetLocalScale({2, 2, 2});
        effect.SetActive(true);
        app.Step(0.1);
        ASSERT_EQ(particles.Count(), 1u);
        EXPECT_NEAR(Distance(particles.Positions()[0], {1, 2, 3}), 0, 1e-5);
        const Vec3 there{5, 5, 5};
        particles.SetPositions({&there, 1});
        EXPECT_NEAR(Distance(particles.Positions()[0], there), 0, 1e-5);
        effect.SetLocalPosition({2, 2, 3});
        // The effect has moved by 1 along x. Local particles go with it from 5 to 6, the others
        // stay.
        EXPECT_NEAR(particles.Positions()[0].x, local ? 6 : 5, 1e-5);
        effect.SetActive(false);
    }
}

}  // namespace
