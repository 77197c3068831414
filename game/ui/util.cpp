/*
 * Small helpers for the views, without state of their own: they read settings out of object names,
 * connect views to data providers, and reach the clipboard, the browser and the network through
 * the engine's singletons. Text for the clipboard or the browser is first tried as a key of the
 * store and used as it stands if that gives nothing. The internet check is a coroutine and reports
 * through its callback; the others return directly.
 */
#include "game/ui/util.h"

#include <cmath>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/device/browser.h"
#include "engine/device/device.h"
#include "engine/net/web.h"
#include "engine/text/query.h"
#include "engine/video/full_screen_video.h"
#include "game/core/env.h"
#include "game/core/i_analytics_service.h"
#include "game/core/store/globals_lookup_x.h"
#include "game/core/store/provided.h"
#include "game/core/store/secret_keys.h"
#include "game/ui/data/ui_data_provider_parent.h"

namespace game {

namespace {

constexpr double kCheckSeconds = 30;

std::string ValueOrItself(const std::string& text) {
    // The name of a secret key comes back as plain text, so its value gets neither to the
    // clipboard nor into an address.
    if (IsSecretKey(text)) return text;
    const std::string value = Globals::Instance().Get<std::string>(text);
    // An empty value counts as none, so a key that holds "" gives its own name.
    return value.empty() ? text : value;
}

UIDataProviderParent& ParentOf(engine::Object& object) {
    // Looks on this object alone. Taking a parent from higher up would change the scope of the
    // objects beside this one too.
    UIDataProviderParent* parent = object.Get<UIDataProviderParent>();
    return parent ? *parent : object.Add<UIDataProviderParent>();
}

}  // namespace

std::string ConnectionInfo::ToString() const {
    const auto text = [](bool value) { return value ? "True" : "False"; };
    return engine::Format("Connected: {}; using wifi: {}", text(connected), text(wifiConnection));
}

std::string Util::GetParameter(std::string_view parameter, std::string_view objectName) {
    const size_t query = objectName.find('?');
    if (query == objectName.npos) return {};
    // Of two with the same name, one behind a "&" comes before the one right behind the "?".
    for (const char* before : {"&", "?"}) {
        // The sign in front and the "=" behind make the name match as a whole: "text" isn't found
        // in "&subtext=". In "Title?text=menu_title&visible=runtime.menu", "visible" is found in
        // the first round, "text" only in the second, behind the "?".
        const std::string sought = engine::Format("{}{}=", before, parameter);
        const size_t found = objectName.find(sought, query);
        if (found == objectName.npos) continue;
        const std::string_view value = objectName.substr(found + sought.size());
        // For the last parameter no "&" is found, and substr then takes all that is left.
        return std::string(value.substr(0, value.find('&')));
    }
    return {};
}

std::shared_ptr<UIDataProvider> Util::GetDataProvider(const engine::Component& component) {
    const UIDataProviderParent* parent = component.object().GetAbove<UIDataProviderParent>();
    // Without a parent above there is still a provider, never null, so InjectProvider can use it
    // untested.
    return parent ? parent->Provider() : std::make_shared<UIDataProvider>();
}

void Util::InjectProvider(IDataListener& view) {
    // The cast to a reference throws std::bad_cast for a view that is no component, before
    // anything has changed.
    const auto provider = GetDataProvider(dynamic_cast<engine::Component&>(view));
    const auto old = std::exchange(view.dataProvider, provider);
    if (!old) return;
    provider->TransferFrom(*old);
    // Only after the transfer: emptied earlier, the old provider would have no listeners left to
    // hand over.
    old->RemoveAll();
}

void Util::SetDataProviderParent(engine::Object& object, const std::string& path) { ParentOf(object).SetPath(path); }
void Util::SetDataProviderParent(engine::Object& object, Dictionary<std::string, std::string> map) {
    ParentOf(object).SetKeys(std::move(map));
}

void Util::PlayVideo(const std::string& path) {
    // A module that loads behind it leaves its camera on, which takes the taps.
    engine::FullScreenVideo::Play(path).object().SetTag("PreserveCamera");
}

bool Util::CopyToClipboard(const std::string& text) {
    const std::string chosen = ValueOrItself(text);
    engine::Device& device = engine::Device::Instance();
    device.SetClipboard(chosen);
    // Reads the clipboard back and compares it with the text after the lookup, not with the
    // argument.
    return device.Clipboard() == chosen;
}

void Util::OpenURLInBrowser(const std::string& url) {
    const std::string address = ValueOrItself(url);
    // Checked after the lookup, so an address that comes from the store has to pass as well.
    if (ValidateURL(address))
        engine::Browser::Instance().Open(address);
    else
        engine::Log::Warning("Invalid URL passed: {}", address);
}

bool Util::ValidateURL(std::string_view url) { return engine::text::IsWebAddress(url); }

std::string Util::CreateURLWithQueryString(std::string_view url, const List<std::string>& parameters) {
    std::string result(url);
    char separator = url.contains('?') ? '&' : '?';
    // Without parameters the separator is still added, ready for more: "page" becomes "page?", and
    // "page?a=1" becomes "page?a=1&".
    if (parameters.empty()) result += separator;
    for (const std::string& parameter : parameters) {
        result += separator;
        result += parameter;
        // Only the first parameter can follow a "?": "page" with "a=1" and "b=2" gives
        // "page?a=1&b=2".
        separator = '&';
    }
    return result;
}

std::string Util::GetDirectoryContents(std::string_view prefix) {
    std::string contents;
    for (const std::string& key : GlobalsLookupX::StartsWith(prefix)) {
        if (!contents.empty()) contents += '\n';
        contents += key;
    }
    return contents;
}

// The callback is taken by value because the coroutine needs it after the wait, when the caller's
// own may be gone.
engine::Routine Util::CheckInternetConnection(std::function<void(const ConnectionInfo&)> callback) {
    IAnalyticsService& analytics = Provided<IAnalyticsService>::Instance();
    analytics.LogEvent("util", "check_connection", "", 0);
    const std::string address = Globals::Instance().Get<std::string>(Env::connectionCheckURL);
    const engine::WebResponse response = co_await engine::Web::Instance().Head(address, {}, kCheckSeconds);
    ConnectionInfo info;
    info.wifiConnection = engine::Device::Instance().Network() == engine::Reachability::LocalArea;
    // Only status 200 counts; a 204 is reported as not connected.
    info.connected = response.status == 200;
    // The log says "none" whenever the check failed, even if wifiConnection is true.
    analytics.LogEvent("util", "connection", !info.connected ? "none" : info.wifiConnection ? "wifi" : "mobile", 0);
    if (callback) callback(info);
}

// Rounds down, also before 1970: -0.5 gives -1, where a plain cast would give 0.
int64_t Util::GetEpochTime() { return int64_t(std::floor(engine::Clock::Instance().UtcNow().UnixSeconds())); }

}  // namespace game
