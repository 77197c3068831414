#pragma once

#include "engine/widgets/texture_view.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Shows the picture of the images bundle that a key names on the texture widget beside it, as soon as it has come.
class RemoteImageView : public engine::Component, public IDataListener {
public:
    std::string variable;

    static constexpr auto Fields() { return ListFields(engine::Field("variable", &RemoteImageView::variable)); }

protected:
    void Start() override;
    void Destroyed() override { ReleaseCurrent(); }

private:
    void Listener(const std::string& name);
    engine::Task<> Load(std::string name);
    void ReleaseCurrent();
    void Show(const std::shared_ptr<engine::Texture>& texture);

    std::shared_ptr<engine::Texture> current_;
    /// What comes for an earlier request is given back.
    int request_ = 0;
};

}  // namespace game
