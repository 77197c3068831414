#include "engine/assets/resources.h"
#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "game/content/language_service.h"
#include "game/presentation/cameras/see_through.h"
#include "game/presentation/displays/place/script_item_view.h"
#include "game/presentation/displays/words/touch_tag_view.h"
#include "game/presentation/displays/words/vocab_label_model.h"
#include "game/presentation/displays/words/vocab_manager_view.h"
#include "game/presentation/displays/words/vocab_toggle_view.h"
#include "game/ui/data/reference_holders.h"
#include "tests/game/adventure/script_support.h"

using namespace engine;
using namespace game;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// A camera that looks ahead from the middle, and things with words before it.
class VocabLabelsTest : public ScriptTest {
public:
    VocabLabelsTest() {
        Object& eye = Object::New("Camera");
        eye.SetTag("MainCamera");
        eye.Add<Camera>();
        globals.Set("sheet.config.show_tag_system.value", true);
        globals.Set("runtime.adv.ui.exploring", true);
        for (const char* word : {"bench", "clock", "tree"}) {
            globals.Set(Format("sheet.vocab.{}.foreign", word), std::string(word));
            globals.Set(Format("sheet.vocab.{}.native", word), Format("({})", word));
        }
    }
    Object& Thing(const std::string& word, Vec3 place) {
        Object& thing = Object::New("vocab_" + word);
        thing.SetPosition(place);
        thing.Add<VocabLabelView>().id = word;
        return thing;
    }
    Object& Labels() {
        Object& labels = Resources::Instance().LoadTemplate("adventure/WordLabels")->Instantiate(&root);
        app.Step();
        return labels;
    }
    /// The words in sight, nearest first.
    static std::vector<std::string> InSight(const Object& labels) {
        std::vector<std::pair<int, std::string>> words;
        for (Label* label : labels.GetAllBelow<Label>())
            if (label->IsEnabled()) words.emplace_back(-label->Depth(), label->Text());
        std::ranges::sort(words);
        std::vector<std::string> texts;
        for (auto& [depth, text] : words) texts.push_back(text);
        return texts;
    }
    VocabLabelModel& words = VocabLabelModel::Instance();
};

TEST_F(VocabLabelsTest, TheButtonLeadsThroughBothLanguages) {
    Thing("bench", {0, 0, 3});
    Thing("clock", {1, 0, 5});
    Object& labels = Labels();
    Object& button = Resources::Instance().LoadTemplate("adventure/WordSwitch")->Instantiate(&root);
    app.Step();
    const auto& view = *button.Get<VocabToggleView>();
    const auto state = [&] {
        return std::string(view.labelsCurrentlyHiddenState->IsActive() ? "hidden " : "") +
               (view.labelsCurrentlyVisibleForeignState->IsActive() ? "foreign " : "") +
               (view.labelsCurrentlyVisibleNativeState->IsActive() ? "native " : "");
    };
    const auto press = [&] {
        button.GetBelow<Button>()->Click();
        app.Run(0.3);
    };
    EXPECT_EQ(state(), "hidden ");
    press();
    EXPECT_EQ(state(), "foreign ");
    EXPECT_THAT(InSight(labels), ElementsAre("bench", "clock"));
    press();
    EXPECT_EQ(state(), "native ");
    EXPECT_THAT(InSight(labels), ElementsAre("(bench)", "(clock)"));

    words.SetShowLabels(false);
    app.Step();
    EXPECT_THAT(InSight(labels), IsEmpty());
    EXPECT_EQ(state(), "native ");
    words.SetShowLabels(true);
    app.Step();
    EXPECT_THAT(InSight(labels), ElementsAre("(bench)", "(clock)"));
    globals.Set("sheet.vocab.clock.native", std::string("[clock]"));
    dispatcher.Dispatch(LanguageEvent::APPLIED);
    EXPECT_THAT(InSight(labels), ElementsAre("(bench)", "[clock]"));
    press();
    EXPECT_EQ(state(), "hidden ");
    EXPECT_THAT(InSight(labels), IsEmpty());

    words.SetShowButton(false);
    EXPECT_FALSE(view.container->IsActive());
    globals.Set("sheet.config.show_tag_system.value", false);
    words.SetShowButton(true);
    EXPECT_FALSE(view.container->IsActive()) << "this content has no labels";
}

TEST_F(VocabLabelsTest, ThingsOfAnAdventureThatIsOverAreForgotten) {
    Object& old = Thing("bench", {0, 0, 3});
    Thing("clock", {1, 0, 3});
    app.Step();
    words.TurnOnAll();
    EXPECT_EQ(words.ActiveLabels().size(), 2);
    for (Object* thing : {&old, World::Instance().FindByName("vocab_clock")}) DestroyNow(thing);
    EXPECT_FALSE(words.AllLabelsVisible());

    Thing("tree", {0, 0, 3});
    Object& labels = Labels();
    words.RotateMode();
    app.Run(0.3);
    EXPECT_TRUE(words.AllLabelsVisible()) << "it is the only one";
    EXPECT_THAT(InSight(labels), ElementsAre("tree"));
    EXPECT_THAT(TakeLog(LogLevel::Exception), IsEmpty());
}

TEST_F(VocabLabelsTest, ALabelIsSeenFromNearbyUnlessSomethingStandsBetween) {
    const struct {
        float distance;
        // On the way from the thing to the camera.
        std::vector<float> walls;
        bool isSeen, isGone = false;
    } cases[] = {
        {1.5f, {}, false}, {2.5f, {}, true}, {9.5f, {}, true}, {10.5f, {}, false}, {5, {0.1f}, true},
        {5, {0.3f}, false}, {5, {0.1f, 0.2f}, false}, {5, {2}, false},
        {5, {2}, true, true},
    };
    // Set before anything starts, and no event says so.
    model.configValues.vocab_label_max_distance = 10;
    Object& labels = Labels();
    for (const auto& [distance, walls, isSeen, isGone] : cases) {
        Object& thing = Thing("bench", {0, 0, distance});
        std::vector<Object*> made{&thing};
        for (const float wall : walls) {
            auto& box = Object::New("wall").Add<BoxCollider>();
            box.size = {4, 4, 0.02f};
            box.object().SetPosition({0, 0, distance - wall});
            box.object().Add<SeeThrough>().Hide(isGone);
            made.push_back(&box.object());
        }
        app.Step();
        words.TurnOnAll();
        app.Run(0.3);
        EXPECT_EQ(!InSight(labels).empty(), isSeen) << distance << " metres, " << walls.size() << " walls";
        words.TurnOffAll();
        labels.Get<VocabManagerView>()->Clear();
        for (Object* object : made) DestroyNow(object);
    }
}

TEST_F(VocabLabelsTest, TheSheetsDistancesCountFromTheLoadingOn) {
    model.configValues.vocab_label_max_distance = 4;
    model.configValues.vocab_label_inside_object_distance = 0.5f;
    Object& thing = Thing("bench", {0, 0, 3});
    Object& labels = Labels();
    EXPECT_EQ(thing.Get<VocabLabelView>()->maxDistance, 4);
    EXPECT_EQ(thing.Get<VocabLabelView>()->insideObjectsDistance, 0.5f);
    dispatcher.Dispatch(AdvEvent::MODEL_LOAD_COMPLETE);
    EXPECT_EQ(labels.Get<VocabManagerView>()->maxDistance, 4);
}

TEST_F(VocabLabelsTest, TheNearerLabelLiesOnTopAndTheOtherMakesRoom) {
    Object& bench = Thing("bench", {0, 0, 3});
    Thing("clock", {0, 0, 5});
    Object& labels = Labels();
    words.TurnOnAll();
    app.Run(1);
    EXPECT_THAT(InSight(labels), ElementsAre("bench", "clock"));
    std::vector<Vec3> low, high;
    for (const auto* tag : labels.GetAllBelow<VocabLabelTag>()) {
        low.push_back(tag->tag->Corners()[0]);
        high.push_back(tag->tag->Corners()[2]);
    }
    ASSERT_EQ(low.size(), 2);
    EXPECT_TRUE(low[1].y > high[0].y || low[0].y > high[1].y) << "both words can be read";

    bench.SetPosition({0, 0, 7});
    app.Step();
    EXPECT_THAT(InSight(labels), ElementsAre("clock", "bench"));
}

TEST_F(VocabLabelsTest, ALabelMakesRoomForTheWordOfATap) {
    Thing("bench", {0, 0, 5});
    const Object& labels = Labels();
    Object& tags = Resources::Instance().LoadTemplate("adventure/TouchTags")->Instantiate(&root);
    const auto& tap = *tags.GetBelow<TouchTagView>(true);
    app.Step();
    globals.Set("runtime.touchtag.enabled", true);
    words.TurnOnAll();
    app.Run(1);
    EXPECT_FALSE(tap.Seen());
    const auto lowEnd = [&] { return labels.GetBelow<VocabLabelTag>()->tag->Corners()[0].y; };
    const float before = lowEnd();
    dispatcher.Dispatch("SHOW_TOUCH_TAG");
    globals.Set("runtime.touchtag.3dpos", Vec3(0, 0, 5));
    app.Run(1);
    ASSERT_TRUE(tap.Seen());
    EXPECT_GT(lowEnd(), tap.Seen()->Corners()[2].y) << "both words can be read";
    EXPECT_LT(before, tap.Seen()->Corners()[2].y);
}

TEST_F(VocabLabelsTest, ATappedWordIsWrittenOnceInALanguage) {
    Thing("bench", {0, 0, 5});
    Thing("clock", {2, 0, 5});
    const Object& labels = Labels();
    const auto& tag =
        *Resources::Instance().LoadTemplate("adventure/TouchTags")->Instantiate(&root).GetBelow<TouchTagView>(true);
    globals.Set("sheet.lexicon.bench.foreign", std::string("bench"));
    app.Step();
    globals.Set("runtime.touchtag.enabled", true);
    globals.Set("runtime.touchtag.state", std::string("foreign"));
    globals.Set("runtime.touchtag.id", std::string("bench"));
    words.RotateMode();
    dispatcher.Dispatch("SHOW_TOUCH_TAG");
    app.Run(1);
    EXPECT_THAT(InSight(labels), ElementsAre("clock"));
    words.RotateMode();
    app.Run(1);
    EXPECT_THAT(InSight(labels), ElementsAre("(bench)", "(clock)"));
    EXPECT_FALSE(tag.Seen()) << "in the language that the player has just left";
}

TEST_F(VocabLabelsTest, ALabelLeavesHeadsFree) {
    Thing("bench", {0, 0, 5});
    const Object& labels = Labels();
    words.TurnOnAll();
    app.Run(1);
    const auto lowEnd = [&] { return labels.GetBelow<VocabLabelTag>()->tag->Corners()[0].y; };
    const float before = lowEnd();
    Object& body = Object::New("person");
    body.SetPosition({0, -1.6f, 4});
    const auto person = std::make_shared<ActorVO>();
    person->sceneObject = &body;
    model.actors.push_back(person);
    app.Run(1);
    EXPECT_GT(lowEnd(), before);
}

TEST_F(VocabLabelsTest, NoOtherWordPointsAtWhatIsLookedFor) {
    Thing("bench", {0, 0, 5});
    Object& labels = Labels();
    words.TurnOnAll();
    Object& wallet = Object::New("wallet");
    wallet.Add<ScriptItemView>().itemID = "wallet";
    wallet.Add<MeshRenderer>().mesh = Mesh::Box({0.2f, 0.2f, 0.2f});
    for (const bool isThere : {true, false}) {
        wallet.SetPosition({isThere ? 0.1f : 2.0f, 0, 5});
        app.Run(0.5);
        EXPECT_EQ(InSight(labels).empty(), isThere);
    }
}

}  // namespace

TEST_F(VocabLabelsTest, TheWordGoesWithAThingThatVanishesBeforeTheCamera) {
    Thing("bench", {0, 0, 3});
    Thing("tree", {1, 0, 4});
    Object& labels = Labels();
    auto& tree = Object::New("Shape", &Object::New("tree")).Add<SeeThrough>();
    words.TurnOnAll();
    for (const bool isGone : {false, true, false}) {
        tree.Hide(isGone);
        app.Run(0.5);
        EXPECT_EQ(InSight(labels).size(), isGone ? 1 : 2);
    }
}
