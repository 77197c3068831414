/*
 * Holds the loaded scenes and the kept roots, and takes their components through start, steps,
 * delayed calls and destruction. Requests are mostly queued: loads wait for `FinishLoads`, new
 * components for `RunStarts`, and `Destroy` for `Sweep`. Component code may add, switch off or
 * destroy things while a list is being worked through, so the loops take a batch out first, go by
 * index, or look at the list afresh each round. Destroyed things are only retired at first and
 * freed at the end of `Sweep`, after the step lists have dropped their plain pointers to them.
 */
#include "engine/scene/world.h"

#include "engine/core/instances.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "engine/scene/object_reader.h"

namespace engine {

World& World::Instance() { return Single<World>(); }
World::World() = default;
World::~World() { DestroyAll(); }

// Makes a nameless scene when none is loaded, so there is a front one to return.
Scene& World::Home() {
    if (scenes_.empty()) scenes_.push_back(std::make_unique<Scene>());
    return *scenes_.front();
}

void World::Place(Object& root, Scene* scene) {
    if (scene) {
        root.scene_ = scene;
        scene->roots_.push_back(&root);
    }
    root.SetInWorld(true);
    root.Refresh();
}

// Scenes

Task<Scene*> World::LoadAdditive(const std::string& name) {
    // The text is fetched now but read in a later frame, so a source may be removed in between.
    loads_.push_back({name, false, Clock::Instance().FrameNumber(), TextOf(name), {}});
    return loads_.back().done.Task();
}

Task<Scene*> World::LoadSingle(const std::string& name) {
    // Only the latest single load counts. With A and then B waiting, asking for B shares its task,
    // while asking for A queues a third load, so that A comes out last.
    const auto latest = std::find_if(loads_.rbegin(), loads_.rend(), [](const Load& load) { return load.single; });
    if (latest != loads_.rend() && latest->name == name) return latest->done.Task();
    loads_.push_back({name, true, Clock::Instance().FrameNumber(), TextOf(name), {}});
    return loads_.back().done.Task();
}

void World::AddSource(Source source) { sources_.push_back(std::move(source)); }
void World::RemoveSource(const Source& source) { std::erase(sources_, source); }

std::optional<std::string> World::TextOf(const std::string& name) const {
    // Counts down from the end, so the source added last can replace a scene of an older one.
    for (size_t i = sources_.size(); i-- > 0;)
        if (auto text = sources_[i](name)) return text;
    return std::nullopt;
}

bool World::CanLoad(const std::string& name) const { return TextOf(name).has_value(); }

void World::FinishLoads() {
    // One that is asked for while another finishes waits for a later frame.
    while (!loads_.empty() && loads_.front().askedIn < Clock::Instance().FrameNumber()) {
        // A copy, as the entry is popped before its task is finished.
        const Load load = loads_.front();
        Scene* scene = nullptr;
        Guarded("loading a scene", [&] { scene = LoadNow(load); });
        // Popped only after the load, so that `LoadSingle`, called for the same name while it
        // runs, still finds the entry and joins it.
        loads_.pop_front();
        load.done.Finish(scene);
    }
}

Scene* World::LoadNow(const Load& load) {
    // Falls back to asking the sources again, for a scene whose source was added after the
    // request.
    const std::optional<std::string> text = load.text ? load.text : TextOf(load.name);
    if (!text) {
        Log::Error("There is no scene \"{}\"", load.name);
        return nullptr;
    }
    std::vector<std::unique_ptr<Object>> roots;
    std::vector<Object*> kept;
    try {
        // Read before anything is unloaded: when the text is bad, the present scenes stay as they
        // are.
        roots = ObjectReader::ReadScene(*text, load.name, kept);
    } catch (const JsonError& error) {
        Log::Error("The scene \"{}\" can't be read: {}", load.name, error.what());
        return nullptr;
    }
    if (load.single)
        while (!scenes_.empty()) Unload(*scenes_.front());
    Scene& scene = *scenes_.emplace_back(std::make_unique<Scene>());
    scene.name_ = load.name;
    for (auto& root : roots) {
        root->scene_ = &scene;
        scene.roots_.push_back(root.release());
    }
    // Everything is there and found before the first call runs.
    const std::vector<Object*> all = scene.roots_;
    // Each step goes over all roots before the next one begins, so the first root's components
    // already find the last root in the world.
    for (Object* root : all) root->SetInWorld(true);
    // Only whole trees can stay; a "keep" further down is passed over.
    for (Object* object : kept)
        if (!object->parent_) object->KeepAcrossScenes();
    for (Object* root : all) root->MarkActive();
    for (Object* root : all) root->SyncBelow();
    return &scene;
}

void World::Unload(Scene& scene) {
    // What goes with it may ask for the same.
    if (std::exchange(scene.isGoing_, true)) return;
    // Objects take themselves out of this list as they go, so the scene must outlive the call and
    // is erased only afterwards.
    DisposeAll(scene.roots_);
    std::erase_if(scenes_, [&](const auto& loaded) { return loaded.get() == &scene; });
}

Scene* World::Find(std::string_view name) const {
    for (size_t i = scenes_.size(); i-- > 0;)
        if (scenes_[i]->name_ == name) return scenes_[i].get();
    return nullptr;
}

std::vector<Scene*> World::Scenes() const {
    std::vector<Scene*> all;
    for (const auto& scene : scenes_) all.push_back(scene.get());
    return all;
}

// Look-ups

std::vector<Object*> World::AllRoots() const {
    std::vector<Object*> roots;
    for (const auto& scene : scenes_) roots.insert(roots.end(), scene->roots_.begin(), scene->roots_.end());
    roots.insert(roots.end(), kept_.begin(), kept_.end());
    return roots;
}

Object* World::FindByName(std::string_view name) const {
    Object* found = nullptr;
    for (const Object* root : AllRoots()) {
        const auto isIt = [&](const Object& object) {
            // Compares the full name, settings behind a "?" included, unlike the paths in scene
            // data.
            if (object.name_ == name) found = const_cast<Object*>(&object);
            return !found;
        };
        // `isIt` returns false once it has a match, which ends the walk and then the loop over the
        // roots.
        if (!root->Walk(isIt, false)) break;
    }
    return found;
}

std::vector<Object*> World::FindAllWithTag(std::string_view tag) const {
    std::vector<Object*> found;
    for (const Object* root : AllRoots())
        root->Walk(
            [&](const Object& object) {
                if (object.tag_ == tag) found.push_back(const_cast<Object*>(&object));
                return true;
            },
            false);
    return found;
}

Object* World::FindWithTag(std::string_view tag) const {
    const std::vector<Object*> all = FindAllWithTag(tag);
    return all.empty() ? nullptr : all.front();
}

// Steps

void World::List(Component& component) {
    // `pending_` keeps a component from standing in `starts_` twice when it is switched off and on
    // before its start.
    if (!component.started_ && !component.pending_) {
        component.pending_ = true;
        starts_.emplace_back(component);
    }
    // A component is entered in the step lists once and stays there while it lives. `stepping_`
    // decides whether it is called.
    if (component.listed_) return;
    component.listed_ = true;
    const auto add = [&](Steps& steps) {
        // Numbers that come in rising order leave the list sorted, so most additions need no sort.
        // 7 after 5 is fine; 3 after 5 asks for one.
        if (!steps.list.empty() && steps.list.back()->number_ > component.number_) steps.sorted = false;
        steps.list.push_back(&component);
    };
    if (component.type_->hasFrame) add(frames_);
    if (component.type_->hasPhysicsStep) add(physicsSteps_);
    if (component.type_->hasLateFrame) {
        add(lateFrames_);
        // The rising number says nothing about `lateOrder`, so any addition asks for a sort.
        lateFrames_.sorted = false;
    }
}

void World::RunStarts() {
    while (!starts_.empty()) {
        // Taken out as a batch, since a `Start` may list more components; the outer loop goes on
        // until none are left.
        const std::vector<Ref<Component>> starts = std::exchange(starts_, {});
        for (const Ref<Component>& ref : starts) {
            Component* component = ref.Get();
            if (!component) continue;
            // Cleared before the checks, or one that is off now could not be listed again.
            component->pending_ = false;
            // One that is off is listed again when it is switched on.
            if (!component->on_ || component->started_ || component->IsDoomed()) continue;
            component->started_ = component->stepping_ = true;
            Guarded("Start", [&] { component->Start(); });
        }
    }
}

template <auto Call>
void World::RunSteps(Steps& steps, bool lateOrder) {
    // Comes first so that no component gets a step before its `Start`.
    RunStarts();
    // The flag is set before the calls run, so an addition during this pass can clear it for the
    // next one.
    if (!std::exchange(steps.sorted, true))
        std::ranges::sort(steps.list, {}, [&](const Component* c) {
            return std::pair(lateOrder ? c->type_->lateOrder : 0, c->number_);
        });
    // What the calls switch on joins at the end and waits for the next pass.
    const size_t count = steps.list.size();
    for (size_t i = 0; i < count; ++i) {
        // The `try` stands around the inner loop and is entered again only after a throw. If entry
        // 2 of 5 throws, `i` is still 2 in the handler, and the outer `++i` goes on with 3.
        try {
            for (; i < count; ++i) {
                Component* component = steps.list[i];
                if (component->stepping_) (component->*Call)();
            }
        } catch (...) {
            Log::Exception(std::current_exception(), steps.list[i]->type_->name);
        }
    }
}

void World::RunPhysicsSteps() { RunSteps<&Component::PhysicsStep>(physicsSteps_, false); }
void World::RunFrames() { RunSteps<&Component::Frame>(frames_, false); }
void World::RunLateFrames() { RunSteps<&Component::LateFrame>(lateFrames_, true); }

void World::RunLaterCalls() {
    const double now = Clock::Instance().GameTime();
    std::vector<Later> due;
    // Due calls move to a list of their own before any runs, because they may add to `later_`. At
    // time 1.5 a call due at 2.0 stays, and cancelled ones or those whose component is gone are
    // dropped.
    std::erase_if(later_, [&](const Later& later) {
        if (!*later.cancelled && later.component && later.due > now) return false;
        if (!*later.cancelled && later.component) due.push_back(later);
        return true;
    });
    // Stable, so calls due at the same time keep the order they were asked for.
    std::stable_sort(due.begin(), due.end(), [](const Later& a, const Later& b) { return a.due < b.due; });
    // Checked again, as a call that ran just before may have cancelled this one or destroyed its
    // component.
    for (const Later& later : due)
        if (!*later.cancelled && later.component) Guarded("a later call", later.function);
}

LaterCall CallLater(Component& component, Callback<void()> function, double seconds) {
    LaterCall call;
    // Shared by the handle and the queued entry, so cancelling also reaches the copy in `due`.
    call.cancelled_ = std::make_shared<bool>(false);
    World::Instance().later_.push_back(
        {component, std::move(function), Clock::Instance().GameTime() + seconds, call.cancelled_});
    return call;
}

void World::Notify(const std::function<void(Component&)>& notice) {
    // Collected first as references, since a notice may destroy components or change the trees.
    std::vector<Ref<Component>> all;
    for (const Object* root : AllRoots())
        for (Component* component : root->GetAllBelow<Component>()) all.emplace_back(component);
    for (const Ref<Component>& component : all)
        if (component && component->IsOn()) Guarded("an application notice", [&] { notice(*component); });
}
void World::SendPaused(bool paused) {
    Notify([=](Component& component) { component.Paused(paused); });
}
void World::SendFocused(bool focused) {
    Notify([=](Component& component) { component.Focused(focused); });
}
void World::SendQuit() {
    Notify([](Component& component) { component.Quit(); });
}

// Destruction

void World::Dispose(Component& component) {
    if (!component.IsAlive() || component.disposing_) return;
    // Set before any call goes out, so a `Destroyed` that destroys its own component again returns
    // at once.
    component.disposing_ = true;
    component.SetEnabled(false);
    if (component.hasRoutines_) Routines::StopAllOf(component);
    // One that never had its `Created` gets no `Destroyed` either.
    if (component.created_) Guarded("Destroyed", [&] { component.Destroyed(); });
    TakeOut(component.object_->components_, &component);
    untidy_ = untidy_ || component.listed_;
    // It stays in the step lists until `Sweep`, and a pass that is under way must skip it.
    component.stepping_ = false;
    component.Retire();
}

void World::Dispose(Object& object) {
    if (!object.IsAlive() || object.disposing_) return;
    object.disposing_ = true;
    object.doomed_ = true;
    if (object.activeSelf_) object.SetActive(false);
    object.SyncBelow();
    // One that is being destroyed further up the stack goes there.
    const auto next = [&] { return std::ranges::find(object.components_, false, &Component::disposing_); };
    // What goes may add others.
    while (next() != object.components_.end() || !object.children_.empty()) {
        for (auto component = next(); component != object.components_.end(); component = next()) Dispose(**component);
        DisposeAll(object.children_);
    }
    object.Unlink();
    object.Retire();
}

// `siblings` is the live list of a parent, a scene or the kept roots, and it shrinks as its
// objects unlink. Without the `Unlink` at the end, an object already being disposed of would stay
// in front and the loop would not end.
void World::DisposeAll(const std::vector<Object*>& siblings) {
    while (!siblings.empty()) {
        Object& first = *siblings.front();
        Dispose(first);
        // One that is being destroyed further up the stack only leaves here.
        if (!siblings.empty() && siblings.front() == &first) first.Unlink();
    }
}

void Destroy(Object* object) {
    // `doomed_` lets an object into the queue only once.
    if (!object || !object->IsAlive() || object->doomed_) return;
    object->doomed_ = true;
    World::Instance().doomed_.emplace_back(static_cast<Thing*>(object));
}

void Destroy(Component* component) {
    if (!component || !component->IsAlive() || component->doomed_) return;
    component->doomed_ = true;
    World::Instance().doomed_.emplace_back(static_cast<Thing*>(component));
}

void DestroyNow(Object* object) {
    if (object) World::Instance().Dispose(*object);
}
void DestroyNow(Component* component) {
    if (component) World::Instance().Dispose(*component);
}

void World::Tidy(Steps& steps) {
    std::erase_if(steps.list, [](const Component* component) { return !component->IsAlive(); });
}

void World::Sweep() {
    // `Destroyed` calls may doom more, so batches are taken until none are left.
    while (!doomed_.empty()) {
        const std::vector<Ref<Thing>> doomed = std::exchange(doomed_, {});
        for (const Ref<Thing>& thing : doomed) {
            if (Object* object = dynamic_cast<Object*>(thing.Get()))
                Dispose(*object);
            else if (Component* component = dynamic_cast<Component*>(thing.Get()))
                Dispose(*component);
        }
    }
    // Has to come before `FreeRetired`: the step lists hold plain pointers, and `Tidy` still asks
    // each component whether it is alive.
    if (std::exchange(untidy_, false))
        for (Steps* steps : {&frames_, &lateFrames_, &physicsSteps_}) Tidy(*steps);
    FreeRetired();
}

void World::DestroyAll() {
    loads_.clear();
    later_.clear();
    // What goes may make new objects.
    while (!scenes_.empty() || !kept_.empty()) {
        while (!scenes_.empty()) Unload(*scenes_.front());
        DisposeAll(kept_);
    }
    starts_.clear();
    Sweep();
}

}  // namespace engine
