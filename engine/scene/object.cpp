/*
 * Keeps the tree of objects with their components, active state and placement. A change of flag or
 * parent first settles the state of the whole subtree in `MarkActive`, then runs the component
 * calls in `SyncBelow`, so those calls see a finished tree. Placement is lazy: setters only mark
 * the subtree as moved, and `World` works out a matrix when it is read. Copying takes three passes
 * over the original, which share the twin marks set by the first.
 */
#include "engine/scene/object.h"

#include <array>

#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "engine/scene/world.h"

namespace engine {

namespace {
std::array<std::string, 32>& LayerNames() {
    static std::array<std::string, 32> names = [] {
        std::array<std::string, 32> fixed;
        fixed[Layers::kDefault] = "Default";
        fixed[Layers::kTransparentFX] = "TransparentFX";
        fixed[Layers::kIgnoreRaycast] = "Ignore Raycast";
        fixed[Layers::kWater] = "Water";
        fixed[Layers::kUI] = "UI";
        return fixed;
    }();
    return names;
}

/// A world scale is read off along the turned axes; dividing by a flat parent gives 0, not infinity.
float Divided(float a, float b) { return b == 0 ? 0 : a / b; }
}  // namespace

int Layers::Number(std::string_view name) {
    const auto& names = LayerNames();
    // Unused layers hold an empty name, so without this check an empty name would find the first
    // of them, layer 3.
    const auto found = name.empty() ? names.end() : std::ranges::find(names, name);
    return found == names.end() ? -1 : int(found - names.begin());
}
std::string Layers::Name(int layer) { return layer >= 0 && layer < 32 ? LayerNames()[size_t(layer)] : std::string(); }
int Layers::Add(std::string_view name) {
    if (const int known = Number(name); known >= 0) return known;
    auto& names = LayerNames();
    // Starts at 8, so unnamed layers below it stay unused: the first new name gets 8, the next 9.
    // When all are taken, the caller gets the default layer.
    for (size_t i = 8; i < names.size(); ++i) {
        if (!names[i].empty()) continue;
        names[i] = name;
        return int(i);
    }
    Log::Error("There is no layer left for \"{}\"", name);
    return kDefault;
}
// Names that are not known are skipped without a word, unlike in `ReadMask`. "Water" and "UI" give
// bits 4 and 5, which is 48.
uint32_t Layers::Mask(std::initializer_list<std::string_view> names) {
    uint32_t mask = 0;
    for (const std::string_view name : names)
        if (const int layer = Number(name); layer >= 0) mask |= 1u << layer;
    return mask;
}
void Layers::ReadMask(const Json& json, uint32_t& mask) {
    if (!json.IsArray()) return ReadJson(json, mask);
    // Gathered aside, so that an unknown name throws before the caller's mask has changed.
    uint32_t read = 0;
    for (const Json& name : json.Items()) {
        const int layer = Number(name.Text());
        if (layer < 0) throw JsonError(Format("there is no layer \"{}\"", name.Text()));
        read |= 1u << layer;
    }
    mask = read;
}

Object& Object::New(std::string_view name, Object* parent) {
    Object& object = NewInactive(name, parent);
    object.SetActive(true);
    return object;
}

Object& Object::NewInactive(std::string_view name, Object* parent) {
    auto* object = new Object(name);
    object->activeSelf_ = false;
    // Taken over once, here; a later change of parent leaves the layer alone.
    if (parent) object->layer_ = parent->layer_;
    World::Instance().Place(*object, parent ? nullptr : &World::Instance().Home());
    if (parent) object->SetParent(parent);
    return *object;
}

Object::~Object() {
    // Objects of the world are taken apart before; only those outside of it still have what is below them.
    for (Component* component : components_) delete component;
    for (Object* child : children_) delete child;
}

void Object::SetLayer(int layer, bool withChildren) {
    layer_ = layer;
    if (withChildren)
        for (Object* child : children_) child->SetLayer(layer, true);
}

void Object::SetActive(bool active) {
    if (activeSelf_ == active) return;
    if (!active && active_ && beforeOff) beforeOff(*this);
    // The hook may have switched this object itself, so the flag is compared a second time.
    if (activeSelf_ == active) return;
    activeSelf_ = active;
    Refresh();
}

// Looks at the parents too, so marking one object dooms all below it without touching them.
bool Object::IsDoomed() const {
    for (const Object* object = this; object; object = object->parent_)
        if (object->doomed_) return true;
    return false;
}

bool Object::MarkActive() {
    // Derived from the world, its own flag and the parent: below an inactive parent this is false
    // though `activeSelf_` stays true. When it comes out unchanged, nothing below can change
    // either, so the walk ends there.
    const bool active = inWorld_ && activeSelf_ && (!parent_ || parent_->active_);
    if (active == active_) return false;
    active_ = active;
    unsynced_ = true;
    for (Object* child : children_) child->MarkActive();
    return true;
}

void Object::SyncBelow() {
    if (!unsynced_) return;
    // Cleared before the calls: if one of them switches this object again, `MarkActive` sets it
    // anew and the inner pass does its work in full.
    unsynced_ = false;
    // The calls may add and remove what is walked here. Syncing again changes nothing, so start over where one has
    // moved.
    for (size_t i = 0; i < components_.size();) {
        Component* const component = components_[i];
        // Only an inactive object stops routines; a component that is merely disabled doesn't come
        // through here and keeps its own.
        if (!active_ && component->hasRoutines_) Routines::StopAllOf(*component);
        component->Sync();
        // With A, B and C, if B's call removes A, C now stands at index 1. Going on to 2 would
        // miss it, so the walk returns to 0.
        i = i < components_.size() && components_[i] == component ? i + 1 : 0;
    }
    for (size_t i = 0; i < children_.size();) {
        Object* const child = children_[i];
        child->SyncBelow();
        i = i < children_.size() && children_[i] == child ? i + 1 : 0;
    }
}

void Object::Refresh() {
    if (MarkActive()) SyncBelow();
}

void Object::SetInWorld(bool inWorld) {
    if (inWorld_ == inWorld) return;
    inWorld_ = inWorld;
    for (Object* child : children_) child->SetInWorld(inWorld);
}

void Object::Unlink() {
    ++treeVersion_;
    // An object is listed in one place: its parent's children, its scene's roots, or the world's
    // kept objects. `inWorld_` is left as it was, for the caller to settle.
    std::vector<Object*>* siblings = parent_ ? &parent_->children_ : scene_ ? &scene_->roots_ : nullptr;
    if (siblings) TakeOut(*siblings, this);
    if (!parent_ && !scene_ && inWorld_) TakeOut(World::Instance().kept_, this);
    parent_ = nullptr;
    scene_ = nullptr;
}

void Object::SetParent(Object* parent, bool keepPlace) {
    if (parent == parent_ && parent) return;
    // A loop of parents would keep every walk up to the root from ending.
    if (parent && (parent == this || parent->IsBelow(*this))) {
        Log::Error("\"{}\" can't be put below itself", name_);
        return;
    }
    if (!parent && !parent_) return;
    // Read before `Unlink`, because all three are worked out through the old parent.
    const Vec3 position = Position(), scale = Scale();
    const Quat rotation = Rotation();
    Unlink();
    if (parent) {
        parent_ = parent;
        parent->children_.push_back(this);
        SetInWorld(parent->inWorld_);
    } else {
        scene_ = &World::Instance().Home();
        scene_->roots_.push_back(this);
        SetInWorld(true);
    }
    // The local values are the same, but they now count from another parent, so matrices below are
    // out of date.
    MarkMoved();
    if (keepPlace) {
        SetPosition(position);
        SetRotation(rotation);
        // World scale 2 below a parent of scale 4 gives local scale 0.5.
        const Vec3 above = parent ? parent->Scale() : Vec3::One();
        SetLocalScale({Divided(scale.x, above.x), Divided(scale.y, above.y), Divided(scale.z, above.z)});
    }
    // Comes last, so that `Enabled` and `Disabled` calls find the new parent and the final
    // placement.
    Refresh();
}

int Object::SiblingIndex() const {
    const std::vector<Object*>& siblings = parent_  ? parent_->children_
                                           : scene_ ? scene_->roots_
                                                    : World::Instance().kept_;
    return int(std::ranges::find(siblings, this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    std::vector<Object*>& siblings = parent_ ? parent_->children_ : scene_ ? scene_->roots_ : World::Instance().kept_;
    TakeOut(siblings, this);
    // The index counts among the other siblings, as this one is already out: of three, 2 or more
    // makes it the last, and a negative index the first.
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
}

bool Object::IsBelow(const Object& ancestor) const {
    for (const Object* object = parent_; object; object = object->parent_)
        if (object == &ancestor) return true;
    return false;
}

Object& Object::Root() {
    Object* object = this;
    while (object->parent_) object = object->parent_;
    return *object;
}

Scene* Object::GetScene() const {
    const Object* object = this;
    while (object->parent_) object = object->parent_;
    // Only roots hold a scene. A kept object has none, so this gives null for all below it.
    return object->scene_;
}

void Object::KeepAcrossScenes() {
    SetParent(nullptr, true);
    // `SetParent` has made a former child a root of the home scene and left a root as it was.
    // Having no scene here means that it is kept already, and adding it again would list it twice.
    if (!scene_) return;
    Unlink();
    World::Instance().kept_.push_back(this);
}

Object* Object::Child(std::string_view path) const {
    // A name may hold slashes itself, so the whole path is tried first.
    for (Object* child : children_)
        if (child->name_ == path) return child;
    // Each slash is tried as the end of the child's name: "a/b/c" looks for "b/c" below "a", then
    // for "c" below "a/b". A branch that fails doesn't end the search.
    for (size_t slash = path.find('/'); slash != path.npos; slash = path.find('/', slash + 1))
        for (Object* child : children_)
            if (child->name_ == path.substr(0, slash))
                if (Object* found = child->Child(path.substr(slash + 1))) return found;
    return nullptr;
}

// Runs none of the component's calls, so `Copy` can attach components whose fields are filled in
// later.
Component& Object::Attach(const ComponentType& type) {
    if (!type.make) throw std::logic_error(Format("{} can't be made: it is abstract", type.name));
    Component* component = type.make().release();
    component->object_ = Hold<Object>(this);
    component->type_ = &type;
    component->number_ = ++World::Instance().lastNumber_;
    components_.push_back(component);
    return *component;
}

Component& Object::Add(const ComponentType& type) {
    Component& component = Attach(type);
    // On an active object `Created` and `Enabled` run before the caller gets the component, too
    // early for it to set fields. On an inactive one they wait until it is switched on.
    component.Sync();
    return component;
}

void Object::SetLocalPosition(Vec3 position) {
    if (position == position_) return;
    position_ = position;
    MarkMoved();
}
void Object::SetLocalRotation(const Quat& rotation) {
    if (rotation == rotation_) return;
    rotation_ = rotation;
    MarkMoved();
}
void Object::SetLocalScale(Vec3 scale) {
    if (scale == scale_) return;
    scale_ = scale;
    MarkMoved();
}

void Object::MarkMoved() {
    // Below an object that is marked, all are: whoever reads a placement reads those above it.
    if (moved_) return;
    moved_ = true;
    // Goes up only when the mark was clear, which takes a reading of `World`. Three setters in a
    // row after one reading count as one change.
    ++placeVersion_;
    for (Object* child : children_) child->MarkMoved();
}

const Matrix& Object::World() const {
    if (moved_) {
        const Matrix local = Matrix::Place(position_, rotation_, scale_);
        // Reading the parent clears its mark too, so an object without a mark never stands below a
        // marked one. `MarkMoved` relies on that when it stops early.
        world_ = parent_ ? parent_->World() * local : local;
        moved_ = false;
    }
    return world_;
}

// Multiplied up from the root at each call and not taken from the matrix, where scale is mixed in.
Quat Object::Rotation() const { return parent_ ? parent_->Rotation() * rotation_ : rotation_; }

Vec3 Object::Scale() const {
    const Quat back = Rotation().Inverse();
    const Matrix& world = World();
    // Each world axis is turned back and read along its own direction, so a mirrored axis keeps
    // its minus sign. What a skewed matrix has in the other two directions is dropped.
    return {(back * world.Direction({1, 0, 0})).x, (back * world.Direction({0, 1, 0})).y,
            (back * world.Direction({0, 0, 1})).z};
}

void Object::SetPosition(Vec3 position) { SetLocalPosition(parent_ ? parent_->ToLocal(position) : position); }
void Object::SetRotation(const Quat& rotation) {
    // World rotation is parent times local, so the parent's inverse has to stand on the left.
    SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}
void Object::LookAt(Vec3 target, Vec3 up) { SetRotation(Quat::Look(target - Position(), up)); }
Vec3 Object::ToLocal(Vec3 worldPoint) const { return World().Inverse().Point(worldPoint); }

std::unique_ptr<Object> Object::Copy() const {
    std::unique_ptr<Object> copy(new Object(name_));
    copy->tag_ = tag_;
    copy->layer_ = layer_;
    copy->isStatic = isStatic;
    copy->activeSelf_ = activeSelf_;
    copy->position_ = position_;
    copy->rotation_ = rotation_;
    copy->scale_ = scale_;
    // The mark is left on the original, where `CopyFields` finds its counterpart.
    Twins::Set(*this, copy.get());
    copy->components_.reserve(components_.size());
    for (const Component* component : components_) {
        Component& twin = copy->Attach(*component->type_);
        twin.enabled_ = component->enabled_;
        Twins::Set(*component, &twin);
    }
    copy->children_.reserve(children_.size());
    for (const Object* child : children_) {
        Object* twin = child->Copy().release();
        // Linked directly, without `SetParent`: the copy is outside the world, so there is no
        // state to bring in line and no call to run.
        twin->parent_ = copy.get();
        copy->children_.push_back(twin);
    }
    return copy;
}

// Must come after `Copy` has finished the whole tree, since a field may refer to an object or
// component that is copied later than its own. It walks the original and writes to the twins.
void Object::CopyFields() const {
    for (const Component* component : components_)
        component->type_->copy(*component, static_cast<Component&>(*Twins::Of(*component)));
    for (const Object* child : children_) child->CopyFields();
}

// Twins left behind would outlive their use: a later copy of something that refers to this tree
// could be turned towards the old copy.
void Object::ForgetTwins() const {
    Twins::Set(*this, nullptr);
    for (const Component* component : components_) Twins::Set(*component, nullptr);
    for (const Object* child : children_) child->ForgetTwins();
}

std::unique_ptr<Object> Object::DeepCopy() const {
    std::unique_ptr<Object> copy = Copy();
    CopyFields();
    ForgetTwins();
    return copy;
}

Object& Instantiate(const Object& original, Object* parent) {
    Object* copy = original.DeepCopy().release();
    World& world = World::Instance();
    if (parent) {
        copy->parent_ = parent;
        parent->children_.push_back(copy);
        copy->SetInWorld(parent->inWorld_);
        // The first calls of the copy's components come here, with its fields set and its parent
        // known. Below an inactive parent nothing runs yet.
        copy->Refresh();
    } else {
        world.Place(*copy, &world.Home());
    }
    return *copy;
}

// The object becomes a root of the home scene and keeps its local placement: at 1 below a plain
// parent at 5, it goes from 6 to 1 in the world. A root stays as it is.
void Detach(Object& object) { object.SetParent(nullptr); }

}  // namespace engine
