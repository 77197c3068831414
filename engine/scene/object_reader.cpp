/*
 * Builds object trees from JSON text, both for whole scenes and for templates. The work has two
 * passes: the first makes objects, components and children and sets their plain values, while the
 * fields of each component are only queued. The second runs once all roots stand and lets the
 * component types read those fields, so a reference may point to an object that comes later in the
 * text. During that pass the reader itself answers path look-ups, starting from the object whose
 * component is being read.
 */
#include "engine/scene/object_reader.h"

#include "engine/core/log.h"

namespace engine {

namespace {

/// A wrong value must not cost the rest of the scene.
template <class Set>
void ReadOne(const std::string& source, const Json& json, std::string_view member, Set set) {
    const Json* value = json.Members().Find(member);
    // A missing member leaves the present value alone, so an entry laid over a template changes
    // only what it names.
    if (!value) return;
    // Only a `JsonError` ends here; any other exception breaks off the whole read.
    try {
        set(*value);
    } catch (const JsonError& error) {
        Log::Error("{}, \"{}\", {}: {}", source, json["name"].Text(), member, error.what());
    }
}

// An object "Door?open" answers to "Door?open" and to "Door", but not to "Door?shut".
bool HasName(const Object& object, std::string_view name) {
    // Names carry settings behind a "?"; a path may leave them out.
    return object.Name() == name || std::string_view(object.Name()).substr(0, object.Name().find('?')) == name;
}

}  // namespace

std::vector<std::unique_ptr<Object>> ObjectReader::ReadScene(std::string_view text, const std::string& name,
                                                             std::vector<Object*>& kept) {
    // The queued fields point into this value, so it has to live until `ReadPending` is through.
    const Json json = Json::Parse(text);
    ObjectReader reader("scene " + name);
    std::vector<std::unique_ptr<Object>> roots;
    for (const Json& entry : json["objects"].Items()) {
        roots.push_back(reader.Read(entry, nullptr));
        // Paths with a leading "/" search this list, so it must be full before `ReadPending`. The
        // objects still belong to `roots`.
        reader.roots_.push_back(roots.back().get());
    }
    reader.ReadPending();
    kept = reader.kept_;
    return roots;
}

std::unique_ptr<Object> ObjectReader::ReadTemplate(std::string_view text, const std::string& name) {
    const Json json = Json::Parse(text);
    ObjectReader reader("template " + name);
    std::unique_ptr<Object> root = reader.Read(json, nullptr);
    // Being the only root, it is where "/" paths of a template start: their first part is its own
    // name.
    reader.roots_.push_back(root.get());
    reader.ReadPending();
    return root;
}

std::unique_ptr<Object> ObjectReader::Read(const Json& json, const Object* parent) {
    std::unique_ptr<Object> object;
    if (const std::string& name = json["template"].Text(); !name.empty()) {
        const auto& finder = Template::Finder();
        if (const auto made = finder ? finder(name) : nullptr)
            object = made->Original().DeepCopy();
        else
            Log::Error("{}: there is no template \"{}\"", source_, name);
    }
    // Without a usable template an empty object takes its place, and the rest of the entry is
    // still read into it.
    if (!object) object.reset(new Object(""));
    // Taken over before the entry is read, so that a "layer" of its own wins.
    if (parent) object->layer_ = parent->layer_;
    ReadInto(*object, json);
    return object;
}

void ObjectReader::ReadInto(Object& object, const Json& json) {
    if (!json.IsObject()) Log::Error("{}: an object is expected, not {}", source_, json.Dump().substr(0, 80));
    ReadOne(source_, json, "name", [&](const Json& value) { ReadJson(value, object.name_); });
    ReadOne(source_, json, "tag", [&](const Json& value) { ReadJson(value, object.tag_); });
    ReadOne(source_, json, "layer", [&](const Json& value) {
        // Given by name or by number. 0 to 31 pass; for -1 or 32 the throw ends in `ReadOne`,
        // which logs it, and the old layer stays.
        const int layer = value.IsText() ? Layers::Number(value.Text()) : int(value.Integer(-1));
        if (layer < 0 || layer > 31) throw JsonError("there is no such layer");
        object.SetLayer(layer, true);
    });
    ReadOne(source_, json, "static", [&](const Json& value) { ReadJson(value, object.isStatic); });
    ReadOne(source_, json, "active", [&](const Json& value) { ReadJson(value, object.activeSelf_); });
    ReadOne(source_, json, "position", [&](const Json& value) { ReadJson(value, object.position_); });
    ReadOne(source_, json, "rotation", [&](const Json& value) { ReadJson(value, object.rotation_); });
    ReadOne(source_, json, "scale", [&](const Json& value) {
        // A single number scales all axes alike: 2 gives (2, 2, 2).
        if (value.IsNumber())
            object.scale_ = Vec3::One() * float(value.Number());
        else
            ReadJson(value, object.scale_);
    });
    // Noted at any depth; `World::LoadNow` later passes over those that have a parent.
    // `ReadTemplate` hands the list to nobody, so there it has no effect.
    if (json["keep"].Bool()) kept_.push_back(&object);
    ReadComponents(object, json);
    ReadChildren(object, json);
}

void ObjectReader::ReadComponents(Object& object, const Json& json) {
    // Components that an entry of this list has already claimed. If the template brought one light
    // and the entries name two, the first entry changes the brought one, and the second finds it
    // claimed and attaches another.
    std::vector<const Component*> named;
    for (const Json& entry : json["components"].Items()) {
        const std::string& name = entry["type"].Text();
        const ComponentType* type = ComponentTypes::Find(name);
        if (!type) {
            Log::Error("{}, \"{}\": there is no component type \"{}\"", source_, object.name_, name);
            continue;
        }
        // One that the template brought is set further; a second one of the type is a new one.
        Component* component = nullptr;
        for (Component* there : object.components_)
            if (there->type_ == type && std::ranges::find(named, there) == named.end()) {
                component = there;
                break;
            }
        if (!component) component = &object.Attach(*type);
        named.push_back(component);
        ReadOne(source_, entry, "enabled", [&](const Json& value) { ReadJson(value, component->enabled_); });
        pending_.push_back({component, &entry.Members()});
    }
}

void ObjectReader::ReadChildren(Object& object, const Json& json) {
    // A copy from before the loop, so entries match only what was there already. Two new entries
    // with the same plain name make two children instead of the second changing the first.
    const std::vector<Object*> brought = object.children_;
    for (const Json& entry : json["children"].Items()) {
        const std::string& name = entry["name"].Text();
        const auto there = std::ranges::find_if(brought, [&](const Object* child) { return HasName(*child, name); });
        // An entry with a "template" makes a new child even if its name is taken.
        if (there != brought.end() && !entry.Has("template")) {
            ReadInto(**there, entry);
            continue;
        }
        if (Object* deeper = name.contains('/') && !entry.Has("template") ? object.Child(name) : nullptr) {
            // `ReadInto` would rename the object to the path it was found by, "Arm/Hand" instead
            // of "Hand", so its name is put back.
            const std::string own = deeper->name_;
            ReadInto(*deeper, entry);
            deeper->name_ = own;
            continue;
        }
        // Under an object that brought children, a slash before the "?" can only mean a path that
        // led nowhere. "Lamp?a/b" still makes a new child, and so does "a/b" under an object that
        // brought none.
        if (!brought.empty() && !entry.Has("template") && std::string_view(name).substr(0, name.find('?')).contains('/')) {
            Log::Error("{}, \"{}\": there is no child \"{}\" to change", source_, object.name_, name);
            continue;
        }
        // The list of children holds plain pointers, so the `unique_ptr` gives up its object here.
        Object* child = Read(entry, &object).release();
        child->parent_ = &object;
        object.children_.push_back(child);
    }
}

void ObjectReader::ReadPending() {
    // The earlier resolver is put back at the end, so a read started from within another doesn't
    // take over its look-ups.
    References* const before = std::exchange(References::Current(), this);
    for (const Pending& pending : pending_) {
        current_ = &pending.component->object();
        Guarded("reading a component", [&] { pending.component->type_->read(*pending.component, *pending.fields); });
    }
    References::Current() = before;
}

// Follows a path part by part. An empty path gives the current object itself; a part without a
// match, or a ".." above a root, gives null and is logged.
Thing* ObjectReader::Find(std::string_view path) {
    Object* object = current_;
    std::span<Object* const> below = object->children_;
    std::string_view rest = path;
    if (rest.starts_with('/')) {
        rest.remove_prefix(1);
        object = nullptr;
        below = roots_;
    }
    while (!rest.empty()) {
        if (rest == "." || rest.starts_with("./")) {
            // A lone "." is one character long, "./" is two, hence the minimum.
            rest.remove_prefix(std::min<size_t>(2, rest.size()));
            continue;
        }
        if (rest == ".." || rest.starts_with("../")) {
            object = object ? object->parent_ : nullptr;
            if (!object) break;
            below = object->children_;
            rest.remove_prefix(std::min<size_t>(3, rest.size()));
            continue;
        }
        Object* next = nullptr;
        // The longest name first: names may hold slashes themselves.
        for (size_t end = rest.size(); !next && end != rest.npos && end > 0;
             end = end ? rest.rfind('/', end - 1) : rest.npos) {
            // For "Arm/Hand" the whole text is tried on all siblings first, then "Arm". If "Arm"
            // fits, it goes together with its slash and "Hand" is left for the next round.
            for (Object* child : below)
                if (HasName(*child, rest.substr(0, end))) {
                    next = child;
                    rest.remove_prefix(std::min(rest.size(), end + 1));
                    break;
                }
        }
        object = next;
        if (!object) break;
        below = object->children_;
    }
    if (!object) Log::Error("{}, \"{}\": there is no object at \"{}\"", source_, current_->name_, path);
    return object;
}

std::shared_ptr<Template> Template::Read(std::string_view json, std::string_view name) {
    std::shared_ptr<Template> made(new Template());
    // From here on the template owns the root. If reading throws, `root_` is still null and the
    // destructor has nothing to delete.
    made->root_ = ObjectReader::ReadTemplate(json, std::string(name)).release();
    return made;
}

Template::~Template() { delete root_; }

// Empty until someone sets it, which `ObjectReader::Read` checks before it calls.
std::function<std::shared_ptr<Template>(const std::string&)>& Template::Finder() {
    static std::function<std::shared_ptr<Template>(const std::string&)> finder;
    return finder;
}

}  // namespace engine
