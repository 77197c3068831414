#pragma once

#include <functional>

#include "engine/scene/object.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// The outcome of an internet check.
struct ConnectionInfo {
    bool wifiConnection = false;
    bool connected = false;

    std::string ToString() const;
};

/// What the views share: their configuration, which stands in their objects' names, and their scopes.
///
/// A name ends in a query string: "Title?text=menu_title&visible=runtime.menu". A value runs to the next "&" or the
/// end; nothing is escaped.
class Util {
public:
    /// Empty when the name has no such parameter.
    static std::string GetParameter(std::string_view parameter, std::string_view objectName);

    /// A new provider with the scope of the nearest `UIDataProviderParent` on the component's object or above it.
    static std::shared_ptr<UIDataProvider> GetDataProvider(const engine::Component& component);
    /// The nearest component of kind T there.
    template <class T>
    static T* GetDataProvider(const engine::Component& component) {
        return component.object().GetAbove<T>();
    }
    /// Gives the view, which must be a component, the provider of its place, and moves its listeners there.
    static void InjectProvider(IDataListener& view);
    /// Gives what is on and below the object this scope.
    static void SetDataProviderParent(engine::Object& object, const std::string& path);
    static void SetDataProviderParent(engine::Object& object, Dictionary<std::string, std::string> map);

    /// On the whole screen, with the device's own player.
    static void PlayVideo(const std::string& path);
    /// The value of the key that the text names or, when there is none, the text itself. False when the clipboard
    /// didn't take it.
    static bool CopyToClipboard(const std::string& text);
    /// An address or the key that holds one. Anything but http and https is refused with a warning.
    static void OpenURLInBrowser(const std::string& url);
    static bool ValidateURL(std::string_view url);
    /// Parameters are whole "name=value" texts; their values must be percent-encoded already.
    static std::string CreateURLWithQueryString(std::string_view url, const List<std::string>& parameters);
    /// The store's keys that begin with a text, one a line.
    static std::string GetDirectoryContents(std::string_view prefix);
    /// For `EngineCallbacks::StartRoutine` or a component's `Run`.
    static engine::Routine CheckInternetConnection(std::function<void(const ConnectionInfo&)> callback);
    /// Whole seconds since 1970, UTC.
    static int64_t GetEpochTime();
    static std::string EvaluateExpression(std::string text) { return text; }
};

}  // namespace game
