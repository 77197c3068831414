#pragma once

#include "engine/widgets/texture_view.h"
#include "game/ui/data/ui_data_provider.h"

namespace game {

/// Shows the built-in picture that a key names on the texture widget beside it.
class LocalImageView : public engine::Component, public IDataListener {
public:
    std::string variable;

    static constexpr auto Fields() { return ListFields(engine::Field("variable", &LocalImageView::variable)); }

protected:
    void Start() override;
    void Destroyed() override { Cleanup(); }

private:
    void Listener(const std::string& path);
    void Cleanup();

    engine::Ref<engine::TextureView> uiTexture_;
    /// What the widget shows; the widget may go before this view.
    std::shared_ptr<engine::Texture> texture_;
};

}  // namespace game
