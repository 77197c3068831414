/*
 * Shows the local picture whose path the data provider holds under `variable`. Each new path
 * trades the texture in `texture_` for another from the pool.
 */
#include "game/ui/pictures/local_image_view.h"

#include "game/core/i_texture_pool.h"
#include "game/core/store/provided.h"
#include "game/ui/util.h"

namespace game {

void LocalImageView::Start() {
    uiTexture_ = Get<engine::TextureView>();
    if (!uiTexture_) return engine::Log::Error("{} has no texture widget", Name());
    texture_ = uiTexture_->GetTexture();
    Util::InjectProvider(*this);
    dataProvider->AddListener(variable, engine::Bind<&LocalImageView::Listener>(this));
}

void LocalImageView::Listener(const std::string& path) {
    // Held until the next one is there: the same picture isn't read twice.
    const auto before = texture_;
    Cleanup();
    texture_ = Provided<ITexturePool>::Instance().GetLocalTexture(path);
    if (uiTexture_) uiTexture_->SetTexture(texture_);
}

void LocalImageView::Cleanup() {
    // The field is emptied as the texture is given back, so a second call releases nothing twice.
    if (texture_) Provided<ITexturePool>::Instance().Release(std::exchange(texture_, nullptr));
}

}  // namespace game
