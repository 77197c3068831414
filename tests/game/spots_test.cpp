/*
 * Checks how places get their spots and how those are found, counted and drawn. A spot is an
 * ArtCodeContract with a label and an id, added by hand or made by PlaceSpots from an object's
 * name. The library finds registered spots, the rules parser turns lines of text into limits per
 * label, and the enforcer holds a scene's spots against those limits. The gizmo tests draw marks
 * into a canvas and measure the mesh.
 */
#include "engine/assets/resources.h"
#include "engine/models/model_view.h"
#include "engine/physics/collider.h"
#include "game/spots/art_code_enforcer.h"
#include "game/spots/art_code_rules.h"
#include "game/spots/art_labels.h"
#include "game/spots/gizmos.h"
#include "game/spots/place_spots.h"
#include "tests/support/game_test.h"

namespace game {

namespace {

class SpotsTest : public GameTest {
public:
    // Adds a contract to a new object but doesn't register it. Tests that search the library call
    // RegisterAll after their last spot.
    ArtCodeContract& Spot(std::string_view label, std::string_view id) {
        auto& contract = engine::Object::New("spot").Add<ArtCodeContract>();
        contract.label = label;
        contract.id = id;
        return contract;
    }
    ArtCodeContractLibrary& library = ArtCodeContractLibrary::Instance();
};

}  // namespace

TEST_F(SpotsTest, ASpotIsFoundByItsLabelInAnyCaseAndItsExactId) {
    ArtCodeContract& host = Spot("actorPosition", "host");
    ArtCodeContract& player = Spot("ActorPosition", "player");
    library.RegisterAll();
    EXPECT_EQ(library.FindAll("ACTORPOSITION"), (List<ArtCodeContract*>{&host, &player}));
    EXPECT_EQ(library.FindOne("actorposition", "player"), &player);
    // Labels match in any case, ids don't: "Player" isn't "player".
    EXPECT_EQ(library.FindOne("actorPosition", "Player"), nullptr);
    EXPECT_TRUE(library.FindAll("vocab").empty());

    library.UnRegister(host);
    library.UnRegister(player);
    EXPECT_TRUE(library.FindAll("actorPosition").empty());
    // A label's entry stays in the library after its last spot has gone, under the label in lower
    // case.
    EXPECT_TRUE(library.viewObjects().Has("actorposition"));
}

TEST_F(SpotsTest, SpotsOfAPlaceThatIsGoneAreNotFound) {
    ArtCodeContract& bench = Spot("vocab", "bench");
    library.RegisterAll();
    // The spot goes without UnRegister, so the library itself has to notice that what it holds is
    // gone.
    engine::DestroyNow(&bench.object());
    EXPECT_EQ(library.FindOne("vocab"), nullptr);
    EXPECT_TRUE(library.FindAll("vocab").empty());
}

TEST_F(SpotsTest, APlacesObjectsBecomeSpotsByTheirNames) {
    engine::Object& place = engine::Object::New("Place");
    // A name is a label and an id with two underscores between them. This one lies two levels
    // below the place, so the search goes deeper than direct children.
    engine::Object::New("vocab__bench", &engine::Object::New("square", &place));
    engine::Object::New("goalCameraPosition__cafe_wide", &place);
    engine::Object::New("bench", &place);
    // Added last, when the objects whose names it reads are there.
    place.Add<PlaceSpots>();
    library.RegisterAll();
    EXPECT_NE(library.FindOne(ArtLabels::Vocab, "bench"), nullptr);
    EXPECT_NE(library.FindOne(ArtLabels::GoalCameraPosition, "cafe_wide"), nullptr);
    // Two labels: plain "bench" has no double underscore and becomes no spot.
    EXPECT_EQ(library.viewObjects().size(), 2u);
}

TEST_F(SpotsTest, OnlyBarriersStopWhoWalksThroughASpotWithAShape) {
    // Inactive until it has both its model and PlaceSpots, so that they come to life together.
    engine::Object& office = engine::Object::NewInactive("Place");
    office.Add<engine::ModelView>().model = engine::Resources::Instance().LoadModel("world/places/office");
    office.Add<PlaceSpots>();
    office.SetActive(true);
    // A collider that is no trigger stops a walker. One that is a trigger lets them through and
    // can still tell of it.
    EXPECT_FALSE(office.Child("office/boundaries__meeting_room")->Get<engine::Collider>()->isTrigger);
    EXPECT_TRUE(office.Child("office/teleporterSource__up")->Get<engine::Collider>()->isTrigger);
}

TEST_F(SpotsTest, ARuleIsALabelAndAnAmount) {
    // An empty error stands for a line that is accepted. Then min and max are the limits that it
    // should give; otherwise they aren't looked at.
    struct Case {
        std::string line;
        int min, max;
        std::string error;
    };
    // The upper limit of an open amount: "3+" reads as 3 to the largest int.
    const int kAny = std::numeric_limits<int>::max();
    const std::string kNoForm = "Incorectly formatted amount. This didn't work: ";
    // The first blank or tab ends the label, and the rest is the amount, blanks included. So "Spot
    // 1 - 9" has the amount "1 - 9", whose part before the dash is "1 " with a blank, and that is
    // no integer. "Spot 3-3" shows that equal ends are allowed.
    for (const Case& c : {
             Case{"Spot 3", 3, 3, ""},
             Case{"Spot\t3+", 3, kAny, ""},
             Case{"Spot 3-3", 3, 3, ""},
             Case{"Spot 1 - 9", 0, 0, "The amount must be a positive integer. This didn't work: 1 "},
             Case{"Spot", 0, 0, "You must have both a label and an amount indicator."},
             Case{"a_b 1", 0, 0, "Label can only contain alphanumeric characters. This didn't work: a_b"},
             Case{"Spot 5-2", 0, 0, "Max must be greater than min: 5-2"},
             Case{"Spot -2", 0, 0, "Incorrectly formatted amount. Must start with a number. This didn't work: -2"},
             Case{"Spot 2-3-4", 0, 0, "Incorrectly formatted amount. Too many '-' characters: 2-3-4"},
             Case{"Spot 2+3", 0, 0, kNoForm + "2+3"},
             Case{"Spot 2-+", 0, 0, "Incorrectly formatted amount. Cannot contain '-' and '+': 2-+"},
             Case{"Spot 2-", 0, 0, kNoForm + "2-"},
             Case{"Spot 99999999999", 0, 0, "The amount is too large: 99999999999"},
         }) {
        // A new parser for each case, since a second rule for the same label is a mistake of its
        // own.
        RulesParser parser;
        EXPECT_EQ(parser.ParseLine(c.line, 1).value_or(""), c.error) << c.line;
        // Found in lower case, though the lines say "Spot". A line with a mistake must leave no
        // rule behind.
        const auto* rule = parser.constraints.Find("spot");
        ASSERT_EQ(rule != nullptr, c.error.empty()) << c.line;
        if (rule) EXPECT_EQ(std::pair(rule->min, rule->max), std::pair(c.min, c.max)) << c.line;
    }
}

TEST_F(SpotsTest, ReadingRulesStopsAtTheFirstMistake) {
    RulesParser parser(&EngineDebugLog::Instance());
    parser.Parse("PlayerStart 1\r\n\n// nothing but a comment\nConversable 1-9 # up to nine\nconversable 2\nVocab 0+");
    // Labels keep the case in which they were written, while Find takes them in lower case.
    EXPECT_EQ(parser.Labels(), (List<std::string>{"PlayerStart", "Conversable"}));
    EXPECT_EQ(parser.constraints.Find("conversable")->lineNum, 4);
    const auto errors = TakeLog(engine::LogLevel::Error);
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_THAT(errors[0], testing::StartsWith("Rules Parsing Error on line 5: conversable 2\n"
                                               "Multiple definitions of: conversable (It is NOT case sensitive)\n"));
}

TEST_F(SpotsTest, AScenePassesWhenItHoldsWhatItsRulesSayAndNothingElse) {
    Spot("actorPosition", "a");
    Spot("vocab", "b");
    auto& enforcer = ArtCodeEnforcer::Instance();
    auto* log = &EngineDebugLog::Instance();
    // One actorPosition meets "1+", and "Vocab" covers the spot labelled "vocab".
    EXPECT_TRUE(enforcer.CheckRules("actorPosition 1+\nVocab 0+", log));
    EXPECT_THAT(TakeLog(engine::LogLevel::Error), testing::IsEmpty());
    // Two mistakes and one rule that holds: 1 is less than 2, and "vocab" has no rule now, but
    // "0+" is content with no goalLocation.
    EXPECT_FALSE(enforcer.CheckRules("actorPosition 2+\ngoalLocation 0+", log));
    EXPECT_THAT(TakeLog(engine::LogLevel::Error),
                testing::ElementsAre("Violated rule \"actorPosition 2+\" on line 1. Found 1 of actorposition",
                                     "Unknown TARNObject \"vocab\" Found 1"));
}

TEST_F(SpotsTest, AScenesRulesAreNeeded) {
    // nullopt stands for a text that couldn't be had. It fails the check and is told in the log,
    // even without a log of the caller's.
    EXPECT_FALSE(ArtCodeEnforcer::Instance().CheckRules(std::nullopt));
    EXPECT_THAT(TakeLog(engine::LogLevel::Error), testing::ElementsAre("Could not check rules file."));
}

/// Of what a spot's mark covers above and below it.
template <class Gizmo>
engine::Bounds MarkOf(engine::Object& spot) {
    // A canvas of its own, so that the bounds hold nothing but this mark.
    GizmoCanvas canvas;
    spot.Add<Gizmo>().Draw(canvas);
    return canvas.mesh.GetBounds();
}

TEST_F(SpotsTest, WhoBuildsAPlaceSeesWhatStandsOnASpot) {
    EXPECT_NEAR(MarkOf<GizmoLabel>(Spot("vocab", "bench").object()).Size().y, 0.14f, 0.01f);
    EXPECT_NEAR(MarkOf<GizmoHuman>(Spot("actorPosition", "host").object()).max.y, 1.95f, 0.01f);
    // The arrow looks ahead.
    EXPECT_NEAR(MarkOf<GizmoStandard>(Spot("waypoint", "1").object()).max.z, 1, 0.05f);
    EXPECT_TRUE(MarkOf<GizmoTeleportSource>(Spot("teleporterSource", "lift").object()).IsEmpty());

    // An object without a contract gets a red mark 0.25 high in place of the figure that reaches
    // up to 1.95.
    GizmoCanvas lost;
    engine::Object::New("lost").Add<GizmoHuman>().Draw(lost);
    EXPECT_NEAR(lost.mesh.GetBounds().Size().y, 0.25f, 0.01f);
    EXPECT_EQ(lost.mesh.colors.front(), (engine::Color{1, 0, 0, 1}));
}

TEST_F(SpotsTest, APlaceHasOneSetOfRules) {
    EXPECT_EQ(ArtCodeRules::GetInstance(), nullptr);
    auto& rules = engine::Object::New("rules").Add<ArtCodeRules>();
    EXPECT_EQ(ArtCodeRules::GetInstance(), &rules);
    // No choices without a rules file. Once it is named, they are read from its labels.
    EXPECT_TRUE(rules.LabelChoices().empty());
    rules.rules = "course/rules/park";
    EXPECT_THAT(rules.LabelChoices(), testing::Contains("actorPosition"));
    rules.CheckRules();
    // The scene holds no spots, so a rule that asks for at least 20 must fail. Contains leaves
    // room for the file's other rules to fail too.
    EXPECT_THAT(TakeLog(engine::LogLevel::Error), testing::Contains(testing::HasSubstr("Violated rule \"vocab 20+\"")));
}

}  // namespace game
