#include "game/content/content_types.h"

#include "game/content/language_service.h"
#include "game/content/texture_pool_service.h"
#include "game/core/provided.h"

namespace game {

void RegisterContentTypes() {
    Provided<ILanguageService>::By<LanguageService>();
    Provided<ITexturePool>::By<TexturePoolService>();
}

}  // namespace game
