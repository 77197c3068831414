#pragma once

#include "engine/scene/object.h"

namespace engine {

/// Something round and upright that ways lead round, see `Navigation`. Off, it is in nobody's way.
class InTheWay : public Component {
public:
    float radius = 0.25f;
    float height = 1.85f;
    /// Whose ways don't lead round it: it steps aside for them.
    Ref<Object> makesWayFor;

    /// False for somebody who will be elsewhere soon.
    virtual bool Stays() const = 0;

    static constexpr auto Fields() {
        return ListFields(Field("radius", &InTheWay::radius), Field("height", &InTheWay::height));
    }

protected:
    void Enabled() override;
    void Disabled() override;
};

/// Somebody who walks: others lead their ways round them only nearby.
class NavAgent : public InTheWay {
public:
    bool Stays() const override { return false; }
};

/// Somebody or something that stays where it is.
class NavObstacle : public InTheWay {
public:
    bool Stays() const override { return true; }
};

}  // namespace engine
