#pragma once

#include "engine/render/mesh.h"

namespace game {

/// Stands a person's body on the ground whatever it wears: its lowest vertex comes to lie at the height 0.
class ShoeAlignment : public engine::Component {
public:
    /// Set it after a change of clothes. However often that happens in a frame, the body is moved once, at its end.
    bool Dirty = false;

    /// Measures and moves at once.
    void AlignToZero();
    /// Of the highest vertex, measured now.
    float GetHeight();

    /// The first such component of the object and of each one below it, parents first. Objects whose own flag is off are
    /// left out, but not what is below them.
    template <class T>
    static std::vector<T*> GetAllChilds(const engine::Object& object) {
        std::vector<T*> found;
        AddAllChilds(object, found);
        return found;
    }

protected:
    void LateFrame() override;

private:
    template <class T>
    static void AddAllChilds(const engine::Object& object, std::vector<T*>& found) {
        if (object.IsActiveSelf())
            if (T* component = object.Get<T>()) found.push_back(component);
        for (const engine::Object* child : object.Children()) AddAllChilds(*child, found);
    }
    void Measure();

    engine::Vec3 max_, min_;
};

}  // namespace game
