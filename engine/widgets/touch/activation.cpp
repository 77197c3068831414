/*
 * Switches objects on so that something shows, and places copies of templates under a parent.
 */
#include "engine/widgets/touch/activation.h"

#include "engine/widgets/widget.h"

namespace engine::widgets {

void SetActive(Object& object, bool on) {
    const Ref<Object> self = object;
    object.SetActive(on);
    // Switching on can run code that destroys the object or switches it off again.
    if (!on || !self || !object.IsActiveSelf()) return;
    // One active child is enough to leave all as they are: the others may be off on purpose.
    if (std::ranges::none_of(object.Children(), &Object::IsActiveSelf)) {
        const std::vector<Ref<Object>> children(object.Children().begin(), object.Children().end());
        for (const Ref<Object>& child : children)
            if (child) SetActive(*child, true);
    }
    for (Widget* widget : object.GetAllBelow<Widget>()) widget->MarkChanged();
}

Object& AddChild(Object& parent, const Object& original) {
    Object& child = Instantiate(original, &parent);
    child.SetLocalPosition({});
    // The template's own turn and scale are dropped.
    child.SetLocalRotation({});
    child.SetLocalScale(Vec3::One());
    child.SetLayer(parent.Layer(), true);
    return child;
}

}  // namespace engine::widgets
