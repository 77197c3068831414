#pragma once

#include <map>

#include "engine/core/routine.h"
#include "engine/scene/object.h"

namespace game {

/// Events of the shared dispatcher, without payload.
struct ModuleEvents {
    /// Another module is about to get the focus. What lies over the one before goes now: what the next one opens as it
    /// gets the focus stays.
    static constexpr std::string_view MODULE_CHANGING = "MODULE_CHANGING";
    static constexpr std::string_view MODULE_FOCUSED = "MODULE_FOCUSED";
};

/// The application's modules: scenes that are loaded beside each other, of which at most one has the focus, and is
/// active.
///
///     ModuleManagerService::Instance().LoadModule("Map");
///
/// shows the loading screen and loads the scene "Map". Its model, when it starts, calls `Add` with its name and root,
/// and hides the loading screen once it is ready; when it quits, it calls `Remove`. The root must be kept across
/// scenes, since activities replace all others.
class ModuleManagerService {
public:
    using Action = engine::Callback<void()>;
    struct ModuleInfo {
        engine::Ref<engine::Object> contextView;
        Action quitFunction, onFocus, onLoseFocus;
    };

    static ModuleManagerService& Instance();

    /// Gives it the focus when nobody has it. Throws `std::invalid_argument` for a name that is there already.
    void Add(const std::string& name, engine::Object& root, Action quit, Action onFocus, Action onLoseFocus);
    void Focus(std::string name);
    void LoseFocus();
    /// Destroys its root at the end of the frame; its quit action isn't called. The focus goes back to the module that
    /// had it before, or to the only one left.
    void Remove(std::string name);

    bool Contains(const std::string& name) const { return games_.contains(name); }
    size_t Count() const { return games_.size(); }
    /// What keeps a module from starting: itself when it is there already, or another activity, since each takes the
    /// place of all other scenes. Empty for nothing.
    std::string InTheWayOf(const std::string& name) const;
    /// For a module's root, before anything else of it starts. False when something is in the way: the root goes again,
    /// and the player is where they were.
    bool Admit(const std::string& name, engine::Object& root);
    engine::Object* Get(const std::string& name) const;
    engine::Object* focused() const { return focusedRoot_.Get(); }
    /// Empty when none has the focus.
    const std::string& focusedName() const { return focusedName_; }
    const ModuleInfo* getFocusedModule() const;
    void QuitFocusedModule();
    /// As it ends itself; one that can't is removed.
    void Quit(const std::string& name);

    /// Does nothing but log it when something is in the way. When its scene can't be loaded, which is logged, the
    /// loading screen goes and the module before gets the focus back.
    void LoadModule(const std::string& name, const std::string& backgroundAddress = {}, const std::string& hint = {});
    /// Is the module there and active, and nothing being loaded?
    bool CheckForModule(const std::string& name) const;
    /// Those of all other touched cameras, but for objects with the tag "PreserveCamera". Nothing switches them on
    /// again.
    void TurnOffNonMainUICameras();

private:
    engine::Routine LoadScene(std::string name);
    void GiveUpLoading();

    std::map<std::string, ModuleInfo> games_;
    std::string previousName_;
    std::string focusedName_;
    engine::Ref<engine::Object> focusedRoot_;
};

}  // namespace game
