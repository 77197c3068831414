#pragma once

#include "engine/models/model.h"

namespace engine {

/// Puts a model into a scene: its objects are made below this one in `Created`.
class ModelView : public Component {
public:
    std::shared_ptr<Model> model;
    /// What was made. A copy of this object brings a copy of it.
    Ref<Object> shown;

    static constexpr auto Fields() {
        return std::tuple(Field("model", &ModelView::model), Field("shown", &ModelView::shown));
    }

protected:
    void Created() override {
        if (model && !shown.IsSet()) shown = model->Instantiate(&object());
    }
};

}  // namespace engine
