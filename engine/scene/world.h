#pragma once

#include <deque>
#include <functional>
#include <optional>

#include "engine/scene/object.h"

namespace engine {

/// A loaded scene: its root objects in their order.
class Scene {
public:
    const std::string& Name() const { return name_; }
    std::span<Object* const> Roots() const { return roots_; }

private:
    friend class World;
    friend class Object;
    std::string name_;
    std::vector<Object*> roots_;
    bool isGoing_ = false;
};

/// All objects of the running application, and the loading of scenes.
///
/// A scene is data: the text that one of the sources has for its name, see `docs/architecture.md`. Loading is always
/// asynchronous: it is done in a later frame, after the `Created` calls, in the order in which it was asked for.
class World {
public:
    static World& Instance();
    World();
    ~World();

    /// The task gives the scene, or none when it couldn't be loaded, which is logged.
    Task<Scene*> LoadAdditive(const std::string& name);
    /// Destroys all loaded scenes right before the new one's `Created` calls; only objects that are kept across scenes
    /// stay. Asked again for the scene it is loading, it starts no second load.
    Task<Scene*> LoadSingle(const std::string& name);
    void Unload(Scene& scene);
    bool CanLoad(const std::string& name) const;
    /// The loaded scene of this name, the latest one; none when there is none.
    Scene* Find(std::string_view name) const;
    std::vector<Scene*> Scenes() const;

    /// Where scene texts come from. Sources are asked newest first.
    using Source = Callback<std::optional<std::string>(const std::string&)>;
    void AddSource(Source source);
    void RemoveSource(const Source& source);

    // Look-ups over all loaded scenes and kept roots; active objects only.
    Object* FindByName(std::string_view name) const;
    Object* FindWithTag(std::string_view tag) const;
    std::vector<Object*> FindAllWithTag(std::string_view tag) const;
    template <class T>
    std::vector<T*> FindAll() const {
        std::vector<T*> all;
        for (const Object* root : AllRoots())
            for (T* found : root->GetAllBelow<T>()) all.push_back(found);
        return all;
    }
    template <class T>
    T* FindFirst() const {
        for (const Object* root : AllRoots())
            if (T* found = root->GetBelow<T>()) return found;
        return nullptr;
    }
    /// Kept ones last.
    std::vector<Object*> AllRoots() const;
    /// Another number after each component that was made.
    uint64_t NewestComponent() const { return lastNumber_; }

    // For the frame loop.
    void RunStarts();
    void RunPhysicsSteps();
    void RunFrames();
    void RunLateFrames();
    void RunLaterCalls();
    void FinishLoads();
    /// Carries out `Destroy` and frees what nothing holds.
    void Sweep();
    /// To every component that is on.
    void Notify(const std::function<void(Component&)>& notice);
    void SendPaused(bool paused);
    void SendFocused(bool focused);
    void SendQuit();
    /// For the application's end.
    void DestroyAll();

private:
    friend class Object;
    friend class Component;
    friend void Destroy(Object*);
    friend void Destroy(Component*);
    friend void DestroyNow(Object*);
    friend void DestroyNow(Component*);
    friend Object& Instantiate(const Object&, Object*);
    friend LaterCall CallLater(Component&, Callback<void()>, double);

    struct Load {
        std::string name;
        bool single = false;
        uint64_t askedIn = 0;
        /// As it was when the scene was asked for: its source may be gone since.
        std::optional<std::string> text;
        TaskSource<Scene*> done;
    };
    struct Steps {
        std::vector<Component*> list;
        bool sorted = true;
    };
    struct Later {
        Ref<Component> component;
        Callback<void()> function;
        double due = 0;
        std::shared_ptr<bool> cancelled;
    };

    std::optional<std::string> TextOf(const std::string& name) const;
    Scene* LoadNow(const Load& load);
    void Place(Object& root, Scene* scene);
    void Dispose(Object& object);
    void Dispose(Component& component);
    /// Until none is left in the list, which they leave as they go.
    void DisposeAll(const std::vector<Object*>& siblings);
    void List(Component& component);
    template <auto Call>
    void RunSteps(Steps& steps, bool lateOrder);
    void Tidy(Steps& steps);
    Scene& Home();

    std::vector<std::unique_ptr<Scene>> scenes_;
    std::vector<Object*> kept_;
    std::vector<Source> sources_;
    std::deque<Load> loads_;
    std::vector<Ref<Component>> starts_;
    std::vector<Ref<Thing>> doomed_;
    std::vector<Later> later_;
    Steps frames_, lateFrames_, physicsSteps_;
    bool untidy_ = false;
    uint64_t lastNumber_ = 0;
};

/// Templates and scenes as data. Reads an object with all below it; it stays outside of the world until it is
/// instantiated. Throws `JsonError` when the text is no JSON; anything else that is wrong is logged and skipped.
class Template {
public:
    static std::shared_ptr<Template> Read(std::string_view json, std::string_view name);
    ~Template();

    const Object& Original() const { return *root_; }
    Object& Instantiate(Object* parent = nullptr) const { return engine::Instantiate(*root_, parent); }

    /// Where scene data finds a template by name. Set by the resources.
    static std::function<std::shared_ptr<Template>(const std::string&)>& Finder();

private:
    Template() = default;
    Object* root_ = nullptr;
};

}  // namespace engine
