#pragma once

#include <string_view>

#include "engine/widgets/widget.h"

namespace game {

/// Widgets by an id, compared exactly, so that the tutorial and scripts can point at them.
class IWidgetService {
public:
    using Widget = engine::Ref<engine::Widget>;

    virtual ~IWidgetService() = default;

    /// In place of the widget that has the id now, whose highlights stay.
    virtual void Add(std::string_view id, const Widget& widget) = 0;
    /// None for an unknown id. One that was destroyed keeps its identity, which takes its highlights away.
    virtual Widget Get(std::string_view id) const = 0;
    /// Takes away the widget's highlights too.
    virtual void Remove(std::string_view id) = 0;
    /// Only while the id is this very widget's: for owners that others may have replaced.
    virtual void Remove(std::string_view id, const Widget& widget) = 0;
    virtual bool Contains(std::string_view id) const = 0;
    /// Highlights stay.
    virtual void Clear() = 0;
};

}  // namespace game
