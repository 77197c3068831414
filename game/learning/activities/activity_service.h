#pragma once

#include "engine/core/fields.h"
#include "game/core/store/conversion.h"

namespace game {

/// Settings of activities, as texts by activity and name.
class ActivityService {
public:
    using Settings = Dictionary<std::string, std::string>;

    static ActivityService& Instance();

    void Add(const std::string& activity, const std::string& key, const std::string& value);
    /// Every field of a record that has a value.
    template <engine::HasFields Record>
    void AddAll(const std::string& activity, const Record& data);
    /// None, and logged, when there is no such setting; the same for a whole activity.
    std::optional<std::string> Get(const std::string& activity, const std::string& key) const;
    std::optional<Settings> GetAll(const std::string& activity) const;
    bool Contains(const std::string& activity, const std::string& key) const;
    /// By the setting "unlock_requirements", an expression; without one it is. One that can't be evaluated is logged,
    /// and it isn't.
    bool IsActivityUnlocked(const std::string& activity) const;

private:
    const Settings* Find(const std::string& activity) const;

    Dictionary<std::string, Settings> activities_;
};

template <engine::HasFields Record>
void ActivityService::AddAll(const std::string& activity, const Record& data) {
    engine::ForEachField<Record>([&](const auto& field) {
        const auto text = Convert<std::string>(engine::Value(field.In(data)));
        if (!text.empty()) Add(activity, std::string(field.name), text);
    });
}

}  // namespace game
