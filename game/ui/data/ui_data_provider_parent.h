#pragma once

#include "engine/scene/object.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Gives the views on its object and below it their scope: one path, or a map from scope names to roots. A change moves
/// the listeners of all of them, those of inactive ones too.
class UIDataProviderParent : public engine::Component {
public:
    const std::string& Path() const { return path_; }
    /// Another path drops the map; the same one changes nothing.
    void SetPath(const std::string& path);
    /// Takes precedence over the path.
    void SetKeys(Dictionary<std::string, std::string> map);
    void UpdateChildren();
    /// A new one for each view.
    std::shared_ptr<UIDataProvider> Provider() const;

    static constexpr auto Fields() {
        return ListFields(engine::Field("path", &UIDataProviderParent::path_),
                          engine::Field("map", &UIDataProviderParent::map_));
    }

private:
    std::string path_;
    std::optional<Dictionary<std::string, std::string>> map_;
};

}  // namespace game
