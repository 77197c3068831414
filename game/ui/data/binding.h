#pragma once

#include "engine/widgets/label.h"
#include "game/ui/data/i_local_model.h"

namespace game {

/// A label's text or a widget's visibility, taken from a named value each time `update` is called.
class Binding {
public:
    Binding(engine::Label& label, std::string id, ILocalModel& local) : label(label), id(std::move(id)), local(local) {}
    Binding(engine::Widget& widget, std::string id, ILocalModel& local, bool isVisibleBinding)
        : widget(widget), id(std::move(id)), local(local), isVisibleBinding(isVisibleBinding) {}

    /// Does anybody answer the id?
    bool isValid() const;
    /// "1" shows the widget, any other value hides it.
    void update() const;

    engine::Ref<engine::Label> label;
    engine::Ref<engine::Widget> widget;
    std::string id;
    engine::Ref<ILocalModel> local;
    bool isVisibleBinding = false;
};

}  // namespace game
