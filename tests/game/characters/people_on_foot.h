#pragma once

#include "engine/assets/resources.h"
#include "engine/models/space_types.h"
#include "engine/navigation/navigation_surface.h"
#include "tests/game/characters/movement/actor_body.h"
#include "tests/support/game_test.h"

/// A test with people who walk as in the game, but have no figure, on a floor of 24 by 24 with scenery of boxes.
class PeopleOnFootTest : public GameTest {
public:
    PeopleOnFootTest() {
        engine::RegisterSpaceTypes();
        MakeBox("floor", {-12, -1, -12}, {12, 0, 12});
    }

    /// Call it when all scenery is there.
    void MakeWays() {
        engine::Object::New("place").Add<engine::NavigationSurface>();
        app.Step();
    }
    engine::Object& MakePerson(std::string_view name, engine::Vec3 position) {
        engine::Object& person = engine::Resources::Instance().LoadTemplate("characters/Actor")->Instantiate();
        person.SetName(name);
        person.SetPosition(position);
        AddCapsule(person);
        return person;
    }
    /// Lets one of the person's controllers drive.
    template <class Controller>
    Controller& Take(engine::Object& person) {
        app.Step();
        auto* controller = person.Get<Controller>();
        person.Get<game::ActorControllerCrossbar>()->SetController(controller);
        return *controller;
    }
    template <class Controller>
    Controller& MakeWalker(std::string_view name, engine::Vec3 position) {
        return Take<Controller>(MakePerson(name, position));
    }

    /// Seen from above.
    static float Apart(engine::Vec3 a, engine::Vec3 b) { return engine::Vec2(a.x - b.x, a.z - b.z).Length(); }
};
