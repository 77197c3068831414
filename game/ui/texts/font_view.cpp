/*
 * A fixed font goes on the label as soon as the component is created, while a view without one
 * waits for `Start` and then picks its font again when the native language changes. `SetFont`
 * serves both ways, and an empty language tells it to take the fixed font.
 */
#include "game/ui/texts/font_view.h"

#include "engine/assets/resources.h"
#include "game/core/i_language_service.h"
#include "game/core/store/globals.h"
#include "game/core/store/provided.h"
#include "game/ui/menus/last_look.h"

namespace game {

void FontView::Created() {
    if (!IsFixed()) return;
    forcedFont_ = FixedFont();
    SetFont({});
}

void FontView::Start() {
    if (!label) label = Get<engine::Label>();
    if (IsFixed()) {
        // Asked again, so that fields set after `Created` count too.
        forcedFont_ = FixedFont();
        return SetFont({});
    }
    Globals::Instance().AddListener("prefs.nativeLanguage", engine::Bind<&FontView::SetFont>(this), false);
    SetFont(Provided<ILanguageService>::Instance().language());
}

std::shared_ptr<engine::Font> FontView::FixedFont() const {
    return font.empty() ? fontObject : engine::Resources::Instance().LoadFont("Fonts/" + font);
}

void FontView::SetFont(const std::string& language) {
    if (!label) label = Get<engine::Label>();
    if (!label || LastLook::IsKept(*this)) return;
    const auto chosen = language.empty() ? forcedFont_ : Provided<ILanguageService>::Instance().GetFontForCurrentLanguage();
    if (chosen) {
        // Only the first replacement stores it; later the label holds a replaced font.
        if (!ownFont_) ownFont_ = label->GetFont();
        label->SetFont(chosen);
    } else if (ownFont_) {
        label->SetFont(ownFont_);
    }
}

}  // namespace game
