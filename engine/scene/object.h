#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/math.h"
#include "engine/scene/component.h"

namespace engine {

class Scene;

/// Layers by name and number. A mask has bit n set for layer n.
class Layers {
public:
    static constexpr int kDefault = 0, kTransparentFX = 1, kIgnoreRaycast = 2, kWater = 4, kUI = 5;
    static constexpr uint32_t kAll = 0xFFFFFFFFu;

    /// -1 for a name that was never given.
    static int Number(std::string_view name);
    static std::string Name(int layer);
    /// The game's own layers take 8 to 31. Naming one again gives its number.
    static int Add(std::string_view name);
    static uint32_t Mask(std::initializer_list<std::string_view> names);
    /// For a mask's field: a number, or a list of names.
    static void ReadMask(const Json& json, uint32_t& mask);
};

/// A thing in a scene: a place, an order among its siblings, and what its components make of it.
///
/// Objects belong to the world and go by `Destroy`; whoever keeps one keeps a `Ref`.
class Object final : public Thing {
public:
    /// Without a parent it becomes a root of the scene loaded first. It is active at once.
    static Object& New(std::string_view name, Object* parent = nullptr);
    /// Inactive: give it components and fields, then switch it on.
    static Object& NewInactive(std::string_view name, Object* parent = nullptr);
    ~Object() override;

    const std::string& Name() const { return name_; }
    void SetName(std::string_view name) { name_ = name; }
    const std::string& Tag() const { return tag_; }
    void SetTag(std::string_view tag) { tag_ = tag; }
    int Layer() const { return layer_; }
    void SetLayer(int layer, bool withChildren = false);
    bool isStatic = false;

    /// Its own flag, whatever its parents' are.
    bool IsActiveSelf() const { return activeSelf_; }
    /// It and all above it are active.
    bool IsActive() const { return active_; }
    /// Runs the `Enabled` and `Disabled` calls of the whole subtree before it returns.
    void SetActive(bool active);
    /// Called before an active object is switched off or destroyed, while all below it still works.
    static inline void (*beforeOff)(Object&) = nullptr;
    bool IsDoomed() const override;

    Object* Parent() const { return parent_; }
    /// As last child. With `keepPlace` it stays where it is in the world, else it keeps its local placement. Its own
    /// child or itself is refused, which is logged.
    void SetParent(Object* parent, bool keepPlace = false);
    std::span<Object* const> Children() const { return children_; }
    size_t ChildCount() const { return children_.size(); }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    bool IsBelow(const Object& ancestor) const;
    /// Another number after each change of who is below whom, anywhere.
    static uint32_t TreeVersion() { return treeVersion_; }
    Object& Root();
    /// Kept while scenes are replaced. Only a root can be; any other becomes one.
    void KeepAcrossScenes();
    Scene* GetScene() const;

    /// The child of this name, or below it by a path "a/b/c"; inactive ones too. None when there is none.
    Object* Child(std::string_view path) const;

    // Components. T may be a base class or an interface.
    template <class T>
    T& Add() {
        return static_cast<T&>(Add(TypeOf<T>()));
    }
    Component& Add(const ComponentType& type);
    std::span<Component* const> Components() const { return components_; }

    /// The first one of this object.
    template <class T>
    T* Get() const {
        for (Component* component : components_)
            if (T* found = As<T>(component)) return found;
        return nullptr;
    }
    /// Itself first, then depth first in child order.
    template <class T>
    T* GetBelow(bool includeInactive = false) const {
        T* found = nullptr;
        Walk([&](const Object& object) { return (found = object.Get<T>()) == nullptr; }, includeInactive);
        return found;
    }
    /// Itself first, then its parents.
    template <class T>
    T* GetAbove() const {
        for (const Object* object = this; object; object = object->parent_)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAll() const {
        std::vector<T*> all;
        for (Component* component : components_)
            if (T* found = As<T>(component)) all.push_back(found);
        return all;
    }
    template <class T>
    std::vector<T*> GetAllBelow(bool includeInactive = false) const {
        std::vector<T*> all;
        Walk(
            [&](const Object& object) {
                for (Component* component : object.components_)
                    if (T* found = As<T>(component)) all.push_back(found);
                return true;
            },
            includeInactive);
        return all;
    }

    // Placement: local to the parent, or in the world.
    Vec3 LocalPosition() const { return position_; }
    Quat LocalRotation() const { return rotation_; }
    Vec3 LocalScale() const { return scale_; }
    Vec3 LocalEuler() const { return rotation_.Euler(); }
    void SetLocalPosition(Vec3 position);
    void SetLocalRotation(const Quat& rotation);
    void SetLocalEuler(Vec3 degrees) { SetLocalRotation(Quat::FromEuler(degrees)); }
    void SetLocalScale(Vec3 scale);

    const Matrix& World() const;
    /// Another number after each change of the placement in the world that somebody has seen.
    uint32_t PlaceVersion() const { return placeVersion_; }
    Vec3 Position() const { return World().Translation(); }
    Quat Rotation() const;
    /// As near as a turned parent allows.
    Vec3 Scale() const;
    void SetPosition(Vec3 position);
    void SetRotation(const Quat& rotation);
    void LookAt(Vec3 target, Vec3 up = Vec3::Up());
    Vec3 Forward() const { return Rotation() * Vec3::Forward(); }
    Vec3 Right() const { return Rotation() * Vec3::Right(); }
    Vec3 Up() const { return Rotation() * Vec3::Up(); }
    Vec3 ToWorld(Vec3 localPoint) const { return World().Point(localPoint); }
    Vec3 ToLocal(Vec3 worldPoint) const;

private:
    friend class World;
    friend class Component;
    friend class ObjectReader;
    friend class Template;
    friend Object& Instantiate(const Object&, Object*);
    friend void Destroy(Object*);
    friend void DestroyNow(Object*);

    explicit Object(std::string_view name) : name_(name) {}

    template <class T>
    static T* As(Component* component) {
        if constexpr (std::is_base_of_v<Component, T>)
            if (component->type_->kind == &detail::kKind<T>) return static_cast<T*>(component);
        return dynamic_cast<T*>(component);
    }
    /// Goes on below an object for as long as `visit` gives true; false when it was stopped.
    template <class Visit>
    bool Walk(Visit&& visit, bool includeInactive) const {
        if (!includeInactive && !active_) return true;
        if (!visit(*this)) return false;
        for (const Object* child : children_)
            if (!child->Walk(visit, includeInactive)) return false;
        return true;
    }
    Component& Attach(const ComponentType& type);
    /// The whole tree, not in the world yet.
    std::unique_ptr<Object> DeepCopy() const;
    std::unique_ptr<Object> Copy() const;
    void CopyFields() const;
    void ForgetTwins() const;
    void Unlink();
    void SetInWorld(bool inWorld);
    /// Brings the subtree in line with the flags: first every object's state, so that look-ups see all, then the calls.
    void Refresh();
    bool MarkActive();
    void SyncBelow();
    void MarkMoved();

    static inline uint32_t treeVersion_ = 1;
    std::string name_;
    std::string tag_;
    int layer_ = 0;
    bool activeSelf_ = true;
    bool active_ = false;
    bool inWorld_ = false;
    bool doomed_ = false;
    bool disposing_ = false;
    bool unsynced_ = false;
    mutable bool moved_ = true;
    mutable uint32_t placeVersion_ = 0;
    Object* parent_ = nullptr;
    Scene* scene_ = nullptr;
    std::vector<Object*> children_;
    std::vector<Component*> components_;
    Vec3 position_;
    Quat rotation_;
    Vec3 scale_ = Vec3::One();
    mutable Matrix world_;
};

/// Deep copy of a template or of any object, as last child: components, fields and inner references included. Its name
/// and local placement are the original's.
Object& Instantiate(const Object& original, Object* parent = nullptr);

/// Takes effect near the end of the frame; until then the thing is still found and still works, but it no longer starts
/// and layout skips it. May be called twice, and from the thing's own method.
void Destroy(Object* object);
void Destroy(Component* component);
/// At once. Its memory stays until the calls under way have ended.
void DestroyNow(Object* object);
void DestroyNow(Component* component);
/// Takes an object out of its parent at once.
void Detach(Object& object);

template <class T>
T* FindIn(Thing& thing) {
    if (T* self = dynamic_cast<T*>(&thing)) return self;
    Object* object = dynamic_cast<Object*>(&thing);
    return object ? object->Get<T>() : nullptr;
}

template <class T>
T* Component::Get() const {
    return object_->Get<T>();
}

}  // namespace engine
