/*
 * Walks JSON documents and sets a store key for each value found. Loader keeps the path in a
 * single string, which Below lengthens on the way down and cuts back on the way up. LoadObject
 * sends objects, filled arrays and single values to their own methods, and LoadValue picks the
 * stored kind by name first and by JSON type after that. LoadJSONData is a plain recursion beside
 * it that doesn't use Loader.
 */
#include "game/core/store/globals_jsonx.h"

#include "engine/core/format.h"
#include "engine/text/text.h"
#include "game/core/store/redirect.h"
#include "game/core/store/string_table.h"

namespace game {

using engine::Json;
using engine::JsonError;
using engine::Value;

namespace {

constexpr std::string_view kStrings = "@strings";

std::string TextOf(const Json& json) {
    if (json.IsNull()) return {};
    return json.IsText() ? json.Text() : json.Dump();
}

/// Goes down a document with the key of the place it is at. From one that isn't const it takes the texts away.
template <class Source>
class Loader {
public:
    explicit Loader(std::string_view prefix, GlobalsJSONX::OnError onError = {})
        : key_(prefix), onError_(std::move(onError)) {}

    // The argument has to be an object, as the pointer is used untested; callers check that. An
    // empty object sets no key at all.
    void LoadObject(Source& object) {
        for (auto& [name, value] : *object.IfObject()) {
            const Below below(key_, name);
            if (value.IsObject())
                LoadObject(value);
            else if (value.IsArray() && value.Size() > 0)
                LoadTable(*value.template If<Json::Array>());
            else
                Try([&] { LoadValue(name, value); });
        }
    }

private:
    /// Lengthens the key by a name, until it goes.
    struct Below {
        Below(std::string& key, std::string_view name) : key(key), length(key.size()) {
            if (!key.empty()) key += '.';
            key += name;
        }
        // Runs on exceptions too, so the next value starts from the right key. "sheet" grows to
        // "sheet.menu" and is cut back to 5 characters.
        ~Below() { key.resize(length); }
        std::string& key;
        size_t length;
    };

    void Try(auto&& load) {
        try {
            load();
        } catch (const std::exception& error) {
            // Without a handler the first error ends the whole load; with one, the walk goes on
            // with the next value.
            if (!onError_) throw;
            onError_(error);
        }
    }

    void LoadTable(auto& rows) {
        // This is the set already stored, or a new one that isn't in the store until the Set call
        // below.
        const auto ids = globals_.Get<Set<std::string>>(key_);
        for (Source& row : rows) {
            if (!row.IsObject()) {
                Try([&] { throw JsonError(engine::Format("{} holds something that is no object", key_)); });
                continue;
            }
            // Copied out before LoadObject, which may move the texts out of the row.
            std::string id = TextOf(row["id"]);
            // The number is the count of ids so far, including those from earlier loads: after two
            // rows, the next one without an id becomes "2".
            if (id.empty()) id = std::to_string(ids->size());
            {
                const Below below(key_, id);
                LoadObject(row);
            }
            ids->Add(std::move(id));
        }
        // Set after the rows, so that listeners of the table's key find their values in place.
        Try([&] { globals_.Set(key_, ids); });
    }

    void LoadValue(std::string_view name, Source& value) {
        if (name.ends_with(kStrings)) {
            // Cuts the 8 characters of the suffix: "sheet.title@strings" makes "sheet.title" the
            // mirror.
            Redirect::Create(StringTable::KeyOf(TextOf(value)), key_.substr(0, key_.size() - kStrings.size()));
        } else if (name == "@activities") {
            globals_.Set(key_, Share(engine::text::Split(TextOf(value), ",", engine::text::Empty::Drop)));
        } else if (auto* text = value.template If<std::string>()) {
            // In a const document this move falls back to a copy, so the source keeps its text.
            globals_.Set(key_, std::move(*text));
        } else if (const auto* whole = value.template If<int64_t>()) {
            if (!std::in_range<int32_t>(*whole))
                throw std::overflow_error(engine::Format("{}: {} is too large", key_, *whole));
            globals_.Set(key_, int32_t(*whole));
        } else if (const auto* number = value.template If<double>()) {
            globals_.Set(key_, *number);
        } else if (const auto* flag = value.template If<bool>()) {
            globals_.Set(key_, *flag);
        } else {
            globals_.Set(key_, Share(value));
        }
    }

    Globals& globals_ = Globals::Instance();
    std::string key_;
    GlobalsJSONX::OnError onError_;
};

}  // namespace

void GlobalsJSONX::LoadJSON(std::string_view prefix, std::string_view json) {
    Json root = Json::Parse(json);
    if (!root.IsObject()) throw JsonError("a JSON object is expected");
    Loader<Json>(prefix).LoadObject(root);
}

void GlobalsJSONX::LoadJSONDataWithIDs(const Json& root, std::string_view prefix) {
    // Anything but an object is passed over without an error, unlike in LoadJSON.
    if (root.IsObject()) Loader<const Json>(prefix).LoadObject(root);
}

void GlobalsJSONX::LoadJSONDataWithIDs(Json&& root, std::string_view prefix, const OnError& onError) {
    if (root.IsObject()) Loader<Json>(prefix, onError).LoadObject(root);
}

void GlobalsJSONX::LoadJSONData(const Json& root, std::string_view prefix) {
    for (const auto& [name, value] : root.Members()) {
        const std::string key = prefix.empty() ? name : engine::Format("{}.{}", prefix, name);
        if (value.IsObject())
            LoadJSONData(value, key);
        else
            Globals::Instance().Set(key, Share(value));
    }
}

}  // namespace game
