/*
 * Keeps the running modules by name and passes the focus between them. LoadModule checks the
 * request, shows the loading screen, takes the focus away and starts LoadScene as a routine; the
 * loaded module then registers through Add, which gives it the free focus. A load that fails goes
 * through GiveUpLoading, which undoes the first steps. previousName_ is remembered in LoseFocus,
 * and both Remove and GiveUpLoading use it to find the way back.
 */
#include "game/core/modules/module_manager_service.h"

#include <algorithm>
#include <optional>
#include <set>

#include "engine/assets/resources.h"
#include "engine/core/instances.h"
#include "engine/core/json.h"
#include "engine/scene/world.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/activation.h"
#include "engine/widgets/touch/event_camera.h"
#include "game/core/events/dispatcher.h"
#include "game/core/events/i_routine_host.h"
#include "game/core/modules/loading_service.h"
#include "game/core/store/provided.h"

namespace game {

using engine::Log;
using engine::World;

namespace {

/// Of these one runs at a time.
constexpr const char* kActivities[] = {"Adventure", "Pronunciation"};

/// Which of its components doesn't exist, on a root of scene data or in the templates that it is made of; empty when all
/// do. Without one the module's model may never start. Those further down are logged by the load, and the rest works.
std::string FaultOfRoot(const engine::Json& root, std::string place) {
    // Holds the root first, then the template it names, then that one's template, until there is
    // none.
    std::optional<engine::Json> made = root;
    for (std::set<std::string> templates; made;) {
        for (const engine::Json& component : (*made)["components"].Items())
            if (const std::string& type = component["type"].Text(); !engine::ComponentTypes::Find(type))
                return engine::Format("{} names the component \"{}\", which doesn't exist", place, type);
        const std::string name = (*made)["template"].Text();
        // Templates that name each other would loop for ever: with A naming B and B naming A, the
        // second A ends it.
        if (name.empty() || !templates.insert(name).second) break;
        const auto text = engine::Resources::Instance().LoadText(name);
        made = text ? std::optional(engine::Json::Parse(*text)) : std::nullopt;
        // The message then names the template at fault instead of the scene.
        place = "the template " + name;
    }
    return {};
}

std::string FaultOfScene(const std::string& scene) {
    const auto text = engine::Resources::Instance().LoadText("scenes/" + scene);
    // No text counts as no fault; this check looks for missing components and nothing else.
    if (!text) return {};
    try {
        const engine::Json json = engine::Json::Parse(*text);
        for (const engine::Json& root : json["objects"].Items())
            if (std::string fault = FaultOfRoot(root, "its scene"); !fault.empty()) return fault;
    } catch (const engine::JsonError&) {
        // The load says where it is broken.
    }
    return {};
}

}  // namespace

ModuleManagerService& ModuleManagerService::Instance() { return engine::Single<ModuleManagerService>(); }

void ModuleManagerService::Add(const std::string& name, engine::Object& root, Action quit, Action onFocus,
                               Action onLoseFocus) {
    Log::Info("ADDING MODULE: {}", name);
    // try_emplace leaves an existing module untouched, so the throw changes nothing.
    if (!games_.try_emplace(name, root, std::move(quit), std::move(onFocus), std::move(onLoseFocus)).second)
        throw std::invalid_argument("there is a module of this name already: " + name);
    // LoadModule has taken the focus away by now, so a newly loaded module gets it unless another
    // came first.
    if (!focusedRoot_) Focus(name);
}

std::string ModuleManagerService::InTheWayOf(const std::string& name) const {
    if (Contains(name)) return name;
    // With "Adventure" there, "Pronunciation" gets "Adventure" as the answer. A name outside the
    // list is stopped by itself alone.
    if (std::ranges::find(kActivities, name) != std::end(kActivities))
        for (const char* activity : kActivities)
            if (Contains(activity)) return activity;
    return {};
}

// Must be called before Add: afterwards the module would find its own name in the way and lose its
// root.
bool ModuleManagerService::Admit(const std::string& name, engine::Object& root) {
    const std::string other = InTheWayOf(name);
    if (other.empty()) return true;
    Log::Error("{} can't start: {} is there, and goes on", name, other);
    engine::Destroy(&root);
    GiveUpLoading();
    return false;
}

// The name is a copy, since callers pass previousName_ or a key of games_, and the actions run
// here may change both.
void ModuleManagerService::Focus(std::string name) {
    const auto found = games_.find(name);
    if (found == games_.end()) return Log::Error("Trying to bring non-existent module to focus: {}", name);
    // What it switches on may remove it.
    const ModuleInfo module = found->second;
    if (focusedName_ != name) Dispatcher::Instance().Dispatch(ModuleEvents::MODULE_CHANGING);
    // The old root goes off before the new one goes on, so the two aren't active together.
    // onLoseFocus isn't called here, and previousName_ stays; both belong to LoseFocus.
    if (focusedRoot_) engine::widgets::SetActive(*focusedRoot_, false);
    focusedName_ = std::move(name);
    focusedRoot_ = module.contextView;
    if (focusedRoot_) engine::widgets::SetActive(*focusedRoot_, true);
    module.onFocus();
    // Comes after onFocus, so that cameras switched on by the module are covered too.
    TurnOffNonMainUICameras();
    Dispatcher::Instance().Dispatch(ModuleEvents::MODULE_FOCUSED);
}

void ModuleManagerService::LoseFocus() {
    // Of several modules that load at once, the first one takes the focus.
    if (!focusedName_.empty()) previousName_ = focusedName_;
    if (!focusedRoot_) return;
    // Runs a copy of the action, which may remove the module and with it the stored one.
    if (const ModuleInfo* module = getFocusedModule()) Action(module->onLoseFocus)();
    // Asked again, because the action may have changed the focus.
    if (focusedRoot_) engine::widgets::SetActive(*focusedRoot_, false);
    focusedName_.clear();
    focusedRoot_ = nullptr;
}

void ModuleManagerService::Remove(std::string name) {
    Log::Info("REMOVING MODULE: {}", name);
    const auto found = games_.find(name);
    if (found == games_.end()) return Log::Error("Trying to remove non-existent module: {}", name);
    // Comes before the erase, which ends the entry that holds the root.
    engine::Destroy(found->second.contextView.Get());
    games_.erase(found);
    if (focusedName_ == name) {
        Log::Info("Destroying the module in focus: {}", name);
        focusedName_.clear();
        focusedRoot_ = nullptr;
        // The previous module may have been removed in the meantime; then nobody has the focus,
        // unless a single module is left.
        if (Contains(previousName_)) Focus(previousName_);
    }
    // Also when it has the focus: this brings the player back to the map, whose turn begins with it.
    if (games_.size() == 1) Focus(games_.begin()->first);
}

engine::Object* ModuleManagerService::Get(const std::string& name) const {
    const auto found = games_.find(name);
    return found == games_.end() ? nullptr : found->second.contextView.Get();
}

// The pointer holds until that module is removed, so don't keep it across calls that may do so.
const ModuleManagerService::ModuleInfo* ModuleManagerService::getFocusedModule() const {
    const auto found = games_.find(focusedName_);
    return found == games_.end() ? nullptr : &found->second;
}

void ModuleManagerService::QuitFocusedModule() {
    const ModuleInfo* module = getFocusedModule();
    if (!module || !module->quitFunction)
        return Log::Warning("ModuleManagerService: QuitFocusedModule(): required info is not present");
    // A copy again, since quitting usually ends in Remove, which destroys the stored action while
    // it runs.
    Action(module->quitFunction)();
}

void ModuleManagerService::Quit(const std::string& name) {
    const auto found = games_.find(name);
    if (found == games_.end() || !found->second.quitFunction) return Remove(name);
    Action(found->second.quitFunction)();
}

void ModuleManagerService::LoadModule(const std::string& name, const std::string& backgroundAddress,
                                      const std::string& hint) {
    if (name.empty()) return Log::Error("ModuleManagerService - LoadModule - name cannot be null");
    if (const std::string other = InTheWayOf(name); !other.empty())
        return Log::Error("{} can't start: {} is there, and goes on", name, other);
    // From here on the screen is shown and counted, so a way out that starts no load must go
    // through GiveUpLoading. The returns above come before it and need nothing undone.
    LoadingService::Instance().SetDataAndShow(engine::text::Lower(name), hint, backgroundAddress);
    LoseFocus();
    if (!World::Instance().CanLoad(name)) {
        Log::Error("{} must be added to list of scenes to build (in build settings).", name);
        return GiveUpLoading();
    }
    // Found out before loading, since a model that never starts would never hide the loading
    // screen.
    if (const std::string fault = FaultOfScene(name); !fault.empty()) {
        Log::Error("{} can't start: {}", name, fault);
        return GiveUpLoading();
    }
    engine::Component* host = Provided<IRoutineHost>::Instance().RoutineHost();
    if (!host) {
        Log::Error("There is no application root to load {} with", name);
        return GiveUpLoading();
    }
    host->Run(LoadScene(name));
}

// The name is taken by value, since the routine outlives the call that starts it.
engine::Routine ModuleManagerService::LoadScene(std::string name) {
    Log::Info("Loading level: {}", name);
    const engine::Scene* scene = co_await World::Instance().LoadAdditive(name);
    LoadingService::FreeTokenS(1);
    // After a successful load the screen stays up, and hiding it is left to the module.
    if (!scene) GiveUpLoading();
}

void ModuleManagerService::GiveUpLoading() {
    // Balances the Show made by LoadModule; the screen stays if another load still counts.
    LoadingService::Instance().Hide();
    // A module that has taken the focus meanwhile keeps it.
    if (!focusedRoot_ && Contains(previousName_)) Focus(previousName_);
}

bool ModuleManagerService::CheckForModule(const std::string& name) const {
    // Null for an unknown name as well as for a root that is gone, so both give false.
    const engine::Object* root = Get(name);
    return !LoadingService::Instance().visible() && root && root->IsActive();
}

void ModuleManagerService::TurnOffNonMainUICameras() {
    const engine::EventCamera* main = engine::EventCamera::Main();
    if (!main) return Log::Error("The main UI camera carries no event camera");
    // Objects are compared, not cameras, so any camera on the main one's object stays on.
    for (engine::Camera* camera : engine::EventCamera::Cameras())
        if (&camera->object() != &main->object() && camera->object().Tag() != "PreserveCamera")
            camera->SetEnabled(false);
}

}  // namespace game
