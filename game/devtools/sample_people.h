#pragma once

#include "engine/core/enums.h"
#include "game/adventure/records/actor_vo.h"

namespace game {

/// People in a place without an adventure: the player goes where somebody taps or W, S, A and D lead, and the others do
/// what the scene says. At the space key the log says what the player wears.
class SamplePeople : public engine::Component {
public:
    enum class Does { Play, Follow, Talk, Sit, Stroll };
    struct Person {
        std::string look;
        /// An "actorPosition" of the place.
        std::string spot;
        Does does = Does::Stroll;
        /// Something else than their look has, as the log says it.
        engine::Json wears{};

        static constexpr auto Fields() {
            return ListFields(engine::Field("look", &Person::look), engine::Field("spot", &Person::spot),
                              engine::Field("does", &Person::does), engine::Field("wears", &Person::wears));
        }
    };
    std::vector<Person> people;
    /// What those who talk say, one after another: files of "sound/voices", which begin with the speaker's look.
    std::vector<std::string> lines;
    /// Goes along with the player.
    engine::Ref<engine::Object> camera;

    static constexpr auto Fields() {
        return ListFields(engine::Field("people", &SamplePeople::people), engine::Field("lines", &SamplePeople::lines),
                          engine::Field("camera", &SamplePeople::camera));
    }

protected:
    void Start() override { Run(Live()); }
    void LateFrame() override;

private:
    engine::Routine Live();
    engine::Routine LeadByKeys(engine::Ref<engine::Object> player);
    engine::Routine Stroll(std::shared_ptr<ActorVO> actor, size_t next);
    engine::Routine Talk();
    std::shared_ptr<ActorVO> Make(const Person& person);
    void Begin(const std::shared_ptr<ActorVO>& actor, const Person& person);

    std::vector<std::shared_ptr<ActorVO>> actors_;
    engine::Vec3 fromPlayer_;
};
constexpr auto EnumMembers(SamplePeople::Does) {
    return std::array{engine::EnumMember{"Play", 0}, engine::EnumMember{"Follow", 1}, engine::EnumMember{"Talk", 2},
                      engine::EnumMember{"Sit", 3}, engine::EnumMember{"Stroll", 4}};
}

}  // namespace game
