#pragma once

#include <map>
#include <string>

#include "game/ui/i_widget_service.h"

namespace game {

/// The registry of widgets. It owns none: one that was destroyed stays until its owner removes the id.
class WidgetService : public IWidgetService {
public:
    static WidgetService& Instance();

    void Add(std::string_view id, const Widget& widget) override;
    Widget Get(std::string_view id) const override;
    void Remove(std::string_view id) override;
    void Remove(std::string_view id, const Widget& widget) override;
    bool Contains(std::string_view id) const override { return buttons.contains(id); }
    void Clear() override { buttons.clear(); }

private:
    std::map<std::string, Widget, std::less<>> buttons;
};

}  // namespace game
