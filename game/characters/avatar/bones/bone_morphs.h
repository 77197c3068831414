#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// Offers the pose of the body below its object to every `ApplyBoneMorphs`, for the rest of the run.
class GetBoneMorphs : public engine::Component {
public:
    /// The bones by name; of two with one name, the first that is still there.
    static const Dictionary<std::string, engine::Ref<engine::Object>>& morphs();
    static bool ready();

protected:
    void Start() override;
};

/// Takes over the offered pose for the bones of the same names, once, as soon as there is one.
class ApplyBoneMorphs : public engine::Component {
protected:
    void Frame() override;

private:
    bool init_ = false;
};

}  // namespace game
