/*
 * Puts the order of component calls under random stress. Each Troublemaker keeps flags of the
 * calls it has had and checks every new call against them, then may change objects and components
 * anywhere in the world from inside that call. The changes draw on one shared budget, which the
 * test refills before each step. All choices come from one generator, reseeded for each world, so
 * a failing seed can be run again.
 */
#include <random>

#include "tests/support/engine_test.h"

using namespace engine;

namespace {

std::minstd_rand random;
// The count is a divisor, so it must not be zero.
size_t Choose(size_t count) { return random() % count; }

/// Holds its calls to their order, and does in each of them whatever comes to its mind to the whole world.
class Troublemaker : public Component {
public:
    static inline int troubles = 0;

protected:
    void Created() override {
        EXPECT_FALSE(std::exchange(isCreated_, true));
        MakeTrouble();
    }
    void Enabled() override {
        // std::exchange sets the flag and returns its old value, so a second Enabled with no
        // Disabled between them fails.
        EXPECT_TRUE(isCreated_ && !isGone_ && !std::exchange(isEnabled_, true));
        MakeTrouble();
    }
    void Start() override { Step(); }
    void PhysicsStep() override { Step(); }
    void Frame() override { Step(); }
    void LateFrame() override { Step(); }
    void Disabled() override {
        EXPECT_TRUE(!isGone_ && std::exchange(isEnabled_, false));
        MakeTrouble();
    }
    void Destroyed() override {
        EXPECT_TRUE(isCreated_ && !isEnabled_ && !std::exchange(isGone_, true));
        MakeTrouble();
    }

private:
    void Step() {
        EXPECT_TRUE(isEnabled_);
        MakeTrouble();
    }

    Routine StepOn() {
        for (;;) {
            co_await NextFrame();
            MakeTrouble();
        }
    }

    static void AddAll(Object& object, std::vector<Object*>& all) {
        all.push_back(&object);
        for (Object* child : object.Children()) AddAll(*child, all);
    }

    void MakeTrouble() {
        if (troubles <= 0 || Choose(4) > 0) return;
        // Paid before acting, because Add and DestroyNow call components at once, which can lead
        // back in here. The budget thus bounds the nesting too.
        --troubles;
        std::vector<Object*> all;
        for (Object* root : World::Instance().AllRoots()) AddAll(*root, all);
        if (all.empty()) return;
        Object& one = *all[Choose(all.size())];
        Object& other = *all[Choose(all.size())];
        Component* component = one.Components().empty() ? nullptr : one.Components()[Choose(one.Components().size())];
        const bool isCrowded = all.size() > 100;
        switch (Choose(12)) {
            case 0: return Destroy(&one);
            case 1: return DestroyNow(&one);
            case 2: return Destroy(component);
            case 3: return DestroyNow(component);
            // An object cannot hang below itself or its own descendant, so for such a pair it
            // becomes a root instead.
            case 4: return one.SetParent(&one == &other || other.IsBelow(one) ? nullptr : &other);
            case 5: return one.KeepAcrossScenes();
            case 6: return component ? component->SetEnabled(!component->IsEnabled()) : void();
            case 7: return isCrowded ? void() : void(one.Add<Troublemaker>());
            case 8: return isCrowded ? void() : void(Instantiate(one, &other));
            case 9: return object().IsActive() ? void(Run(StepOn())) : void();
            // The calls set their flags before they come here, so a throw leaves the record right
            // for the next check.
            case 10: throw std::runtime_error("trouble");
            default: return one.SetActive(!one.IsActiveSelf());
        }
    }

    bool isCreated_ = false, isEnabled_ = false, isGone_ = false;
};

TEST(DisorderTest, EveryComponentLivesInOrderWhateverTheOthersDo) {
    for (unsigned seed = 1; seed <= 60; ++seed) {
        SCOPED_TRACE(seed);
        random.seed(seed);
        Application app;
        for (int frame = 0; frame < 100; ++frame) {
            Troublemaker::troubles = 30;
            if (World::Instance().AllRoots().size() < 3) Object::New("object").Add<Troublemaker>();
            app.Step(0.02);
        }
        // Ending is trouble enough.
        Troublemaker::troubles = 20;
    }
}

}  // namespace
