/*
 * Checks the life of objects and components, and the making of objects from templates. Witness
 * writes each of its calls into a shared list, with its id in front if it has one, and can throw
 * from any of them. The tests step the application or copy a template, then compare the list, the
 * references and the logged errors.
 */
#include "tests/support/engine_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> calls;

class Witness : public Component {
public:
    std::string id;
    Ref<Object> friendly;
    std::vector<Ref<Witness>> others;
    bool throws = false;
    // The names by which templates set these members, as the JSON below does.
    static constexpr auto Fields() {
        return ListFields(Field("id", &Witness::id), Field("friendly", &Witness::friendly),
                          Field("others", &Witness::others), Field("throws", &Witness::throws));
    }

protected:
    void Note(const char* call) {
        calls.push_back(id.empty() ? call : id + " " + call);
        // The call is recorded first, so a throwing one still shows up in the list.
        if (throws) throw std::runtime_error(call);
    }
    void Created() override { Note("Created"); }
    void Enabled() override { Note("Enabled"); }
    void Start() override { Note("Start"); }
    void Frame() override { Note("Frame"); }
    void LateFrame() override { Note("LateFrame"); }
    void PhysicsStep() override { Note("PhysicsStep"); }
    void Disabled() override { Note("Disabled"); }
    void Destroyed() override { Note("Destroyed"); }
};

class SceneTest : public EngineTest {
public:
    SceneTest() {
        calls.clear();
        // Lets templates find the class by the type name they give.
        ComponentTypes::Register<Witness>("Witness");
    }
    std::vector<std::string> Take() { return std::exchange(calls, {}); }
};

TEST_F(SceneTest, AComponentLivesThroughItsCallsInOrder) {
    Object& object = Object::New("thing");
    object.Add<Witness>();
    EXPECT_THAT(Take(), ElementsAre("Created", "Enabled"));
    app.Step(0.02);
    EXPECT_THAT(Take(), ElementsAre("Start", "PhysicsStep", "Frame", "LateFrame"));
    Destroy(&object);
    // Destroying twice still gives one Disabled and one Destroyed. Until the end of the step the
    // doomed object goes on getting its frame calls.
    Destroy(&object);
    EXPECT_TRUE(object.IsDoomed());
    app.Step(0.001);
    EXPECT_THAT(Take(), ElementsAre("Frame", "LateFrame", "Disabled", "Destroyed"));
}

TEST_F(SceneTest, WhatThrowsLosesThatCallOnly) {
    Object& object = Object::New("thing");
    // Set after Add, so Created and Enabled pass quietly. Start, Frame and LateFrame then throw
    // once each, which makes the three logged exceptions.
    object.Add<Witness>().throws = true;
    object.Add<Witness>().id = "second";
    Take();
    app.Step(0.001);
    EXPECT_THAT(Take(), ElementsAre("Start", "second Start", "Frame", "second Frame", "LateFrame", "second LateFrame"));
    EXPECT_EQ(TakeLog(LogLevel::Exception).size(), 3u);
}

TEST_F(SceneTest, ACopyRefersToItsOwnParts) {
    const auto made = Template::Read(R"({"name": "root", "components": [
        {"type": "Witness", "id": "a", "friendly": "leaf", "others": ["/root/leaf", ""]}],
        "children": [{"name": "leaf?text=x", "components": [{"type": "Witness", "id": "b", "friendly": ".."}]}]})",
                                     "test");
    // Reading a template creates no components; only instantiating it does.
    EXPECT_TRUE(Take().empty());
    Object& copy = made->Instantiate();
    EXPECT_THAT(Take(), ElementsAre("a Created", "a Enabled", "b Created", "b Enabled"));
    Object* leaf = copy.Child("leaf?text=x");
    EXPECT_EQ(copy.Get<Witness>()->friendly.Get(), leaf);
    // The path names an object, but the member refers to a Witness, so it resolves to that
    // component on the copy's own leaf.
    EXPECT_EQ(copy.Get<Witness>()->others.at(0).Get(), leaf->Get<Witness>());
    EXPECT_EQ(leaf->Get<Witness>()->friendly.Get(), &copy);
}

TEST_F(SceneTest, AMistypedPathIntoATemplateIsNamedAndMakesNothing) {
    const auto before = Template::Finder();
    // The finder is shared by all templates, so the old one is kept and put back after reading.
    Template::Finder() = [](const std::string&) {
        return Template::Read(R"({"name": "page", "children": [{"name": "in", "children": [{"name": "title"}]}]})", "page");
    };
    const auto made = Template::Read(R"({"template": "page", "children": [
        {"name": "in/title", "tag": "found"}, {"name": "in/titel", "tag": "lost"}, {"name": "own?text=a/b"}]})",
                                     "test");
    Template::Finder() = before;
    Object& copy = made->Instantiate();
    EXPECT_EQ(copy.Child("in/title")->Tag(), "found");
    // The two are the page's own child and the new one. A slash after the question mark belongs to
    // the name and is not read as a path, and the mistyped path adds no child.
    EXPECT_EQ(copy.Children().size(), 2u);
    EXPECT_THAT(TakeLog(LogLevel::Error),
                testing::ElementsAre("template test, \"page\": there is no child \"in/titel\" to change"));
}

}  // namespace
