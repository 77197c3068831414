#pragma once

#include "engine/models/model.h"

namespace engine {

/// Puts a model into a scene: its objects are made below this one in `Created`, or so that this one is the model's top.
class ModelView : public Component {
public:
    std::shared_ptr<Model> model;
    bool isTop = false;
    /// What was made. A copy of this object brings a copy of it.
    Ref<Object> shown;

    static constexpr auto Fields() {
        return ListFields(Field("model", &ModelView::model), Field("top", &ModelView::isTop),
                          Field("shown", &ModelView::shown));
    }

protected:
    void Created() override {
        if (!model || shown.IsSet()) return;
        shown = isTop ? &object() : &model->Instantiate(&object());
        if (isTop) model->InstantiateInto(object());
    }
};

}  // namespace engine
