/*
 * Keeps one pooled texture on the widget and swaps it when the key's value changes. A change first
 * releases the old picture, then starts a load that may finish after later ones have begun; the
 * request number decides whether its result still counts.
 */
#include "game/ui/pictures/remote_image_view.h"

#include "game/core/i_texture_pool.h"
#include "game/core/store/provided.h"
#include "game/ui/util.h"

namespace game {

void RemoteImageView::Start() {
    Util::InjectProvider(*this);
    dataProvider->AddListener(variable, engine::Bind<&RemoteImageView::Listener>(this));
}

void RemoteImageView::Listener(const std::string& name) {
    // Held until the next one is there: the same picture isn't read twice.
    const auto before = current_;
    ReleaseCurrent();
    Load(name).Drop();
}

// The name is taken by value, as the coroutine may outlive the string that the listener was given.
engine::Task<> RemoteImageView::Load(std::string name) {
    const int request = ++request_;
    ITexturePool& pool = Provided<ITexturePool>::Instance();
    const std::shared_ptr<engine::Texture> texture = co_await pool.GetTexture(name);
    // The old picture is gone by now, so without a texture the widget stays empty.
    if (!texture) co_return;
    if (request != request_ || !IsAlive()) {
        pool.Release(texture);
        co_return;
    }
    current_ = texture;
    Show(texture);
}

void RemoteImageView::ReleaseCurrent() {
    if (!current_) return;
    // The widget lets go of the texture before the pool gets it back.
    Show(nullptr);
    Provided<ITexturePool>::Instance().Release(std::exchange(current_, nullptr));
}

void RemoteImageView::Show(const std::shared_ptr<engine::Texture>& texture) {
    if (auto* widget = Get<engine::TextureView>()) widget->SetTexture(texture);
}

}  // namespace game
