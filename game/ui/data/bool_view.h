#pragma once

#include "engine/scene/object.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

enum class ChangeValueEvent { ON_CHANGE, ON_START };
constexpr auto EnumMembers(ChangeValueEvent) {
    return std::array{engine::EnumMember{"ON_CHANGE", 0}, engine::EnumMember{"ON_START", 1}};
}

/// The base of views that follow a truth value. "Badge?visible=runtime.has_news" as the object's name does without
/// fields.
class BoolView : public engine::Component, public IDataListener {
public:
    std::string variable;
    /// Does the opposite.
    bool inverse = false;
    /// Follow the key, or take its value once at the start.
    ChangeValueEvent changeValueWhen = ChangeValueEvent::ON_CHANGE;

    static constexpr auto Fields() {
        return ListFields(engine::Field("variable", &BoolView::variable), engine::Field("inverse", &BoolView::inverse),
                          engine::Field("changeValueWhen", &BoolView::changeValueWhen));
    }

protected:
    void Start() override;
    virtual void Listener(bool value) = 0;
};

}  // namespace game
