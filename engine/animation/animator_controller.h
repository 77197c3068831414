#pragma once

#include <map>

#include "engine/animation/clip.h"
#include "engine/animation/name_hash.h"

namespace engine {

/// What an animator plays: a clip, or others blended by a parameter.
struct Motion {
    /// By its name in the animator's clips; empty for none, which leaves the body to the layers below.
    std::string clip;
    /// The name under which an override puts another clip in its place.
    std::string slot;

    /// The parameter that blends `motions`: each has its full weight where the parameter has its `at`, and between two
    /// of them both have a share.
    std::string by;
    std::vector<Motion> motions;
    float at = 0;

    /// Of the clip, where 1 is as it was made.
    float speed = 1;
    /// How fast the clip's steps carry the body, in metres a second and degrees a second to the right. Clips that step go
    /// in step with each other, as fast as the body really moves; the others each have their own time.
    Vec3 velocity;
    float turn = 0;

    static constexpr auto Fields() {
        return ListFields(Field("clip", &Motion::clip), Field("slot", &Motion::slot), Field("by", &Motion::by),
                          Field("motions", &Motion::motions), Field("at", &Motion::at), Field("speed", &Motion::speed),
                          Field("velocity", &Motion::velocity), Field("turn", &Motion::turn));
    }
};

/// States, the ways between them, and what each plays, as data: see `assets/characters/Person.json`. Animators share it.
struct AnimatorController {
    struct Parameter {
        enum class Kind { Float, Bool, Trigger };
        std::string name;
        Kind kind = Kind::Float;
        float value = 0;

        static constexpr auto Fields() {
            return ListFields(Field("name", &Parameter::name, {.required = true}), Field("kind", &Parameter::kind),
                              Field("value", &Parameter::value));
        }
    };
    struct State : Motion {
        std::string name;
        std::string tag;
        /// Of a type that `StateHandlers` knows.
        std::string handler;
        /// Else its clips stay at their ends.
        bool loop = true;

        static constexpr auto Fields() {
            return CombinedFields(Motion::Fields(),
                                  ListFields(Field("name", &State::name), Field("tag", &State::tag),
                                             Field("handler", &State::handler), Field("loop", &State::loop)));
        }
    };
    struct Transition {
        /// Empty for any state but `to` itself.
        std::string from, to;
        /// A name of its own beside "Layer.from -> Layer.to".
        std::string name;
        /// All must hold: "Grounded", "!Grounded", "MoveY > 0.5", "MoveY < 0.5"; "Base.Sit" and "!Base.Sit" for a state
        /// of another layer. A trigger that let it pass is used up.
        std::vector<std::string> when;
        /// Not before the state has played this part of its length, 1 for all of it.
        float after = 0;
        /// In seconds.
        float fade = 0.25f;

        static constexpr auto Fields() {
            return ListFields(Field("from", &Transition::from), Field("to", &Transition::to, {.required = true}),
                              Field("name", &Transition::name), Field("when", &Transition::when),
                              Field("after", &Transition::after), Field("fade", &Transition::fade));
        }
    };
    struct Layer {
        std::string name;
        /// It moves these and what is below them; empty for the whole body.
        std::vector<std::string> bones;
        float weight = 1;
        /// The first one is where it begins.
        std::vector<State> states;
        /// The first one that may go does.
        std::vector<Transition> transitions;

        static constexpr auto Fields() {
            return ListFields(Field("name", &Layer::name), Field("bones", &Layer::bones),
                              Field("weight", &Layer::weight), Field("states", &Layer::states),
                              Field("transitions", &Layer::transitions));
        }
    };

    std::string name;
    std::vector<Parameter> parameters;
    /// Each over those before it.
    std::vector<Layer> layers;

    static constexpr auto Fields() {
        return ListFields(Field("parameters", &AnimatorController::parameters),
                          Field("layers", &AnimatorController::layers));
    }
};
constexpr auto EnumMembers(AnimatorController::Parameter::Kind) {
    return std::array{EnumMember{"Float", 0}, EnumMember{"Bool", 1}, EnumMember{"Trigger", 2}};
}

/// Clips of one's own for a controller's slots, by their names.
using SlotClips = std::map<std::string, std::shared_ptr<const AnimationClip>>;

/// A field of scene data: the name of a built-in one, or the whole of it in place.
void ReadJson(const Json& json, std::shared_ptr<const AnimatorController>& controller);

}  // namespace engine
