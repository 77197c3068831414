/*
 * Marks the player's language as chosen in the global store and fills its object with a copy of
 * the template for each language. The language service is set up first, as both steps ask it. The
 * choice is written before the entries are built, so they find their state already there.
 */
#include "game/menus/language_select_view.h"

#include "engine/widgets/layout/layout.h"
#include "engine/widgets/touch/activation.h"
#include "game/content/language_service.h"
#include "game/core/store/globals.h"
#include "game/ui/texts/font_view.h"
#include "game/ui/util.h"

namespace game {

void LanguageSelectView::Start() {
    LanguageService::Instance().Init();
    ChoosePresent();
    OnOptionsChanged(LanguageService::Instance().GetLanguages());
}

void LanguageSelectView::ChoosePresent() {
    constexpr std::string_view kChoice = "runtime.native_language.choice";
    Globals& globals = Globals::Instance();
    const auto last = globals.Get<std::string>(kChoice);
    const std::string present = LanguageService::Instance().GetCurrentLanguageCode();
    // Who comes back from the page after it has none now.
    const std::string& code = present.empty() ? last : present;
    // With neither a present nor an earlier language nothing is written, and no entry gets marked.
    if (code.empty()) return;
    // The old mark is cleared before the new one is set. If both are the same language, the other
    // order would leave it unmarked.
    if (!last.empty()) globals.Set("languages." + last + ".chosen", false);
    globals.Set(kChoice, code);
    globals.Set("languages." + code + ".chosen", true);
    globals.Set("runtime.native_language.chosen", true);
}

void LanguageSelectView::OnOptionsChanged(const Set<std::string>& ids) {
    for (engine::Object* child : object().Children()) engine::Destroy(child);
    if (!entry) return engine::Log::Error("There is no entry for the languages of \"{}\"", Name());
    const LanguageService& languages = LanguageService::Instance();
    for (const std::string& id : ids) {
        const std::string code = languages.ConvertSysLanguageToName(id);
        engine::Object& child = engine::widgets::AddChild(object(), *entry);
        child.SetName(code);
        if (FontView* font = child.GetBelow<FontView>(true)) {
            font->font.clear();
            font->fontObject = languages.GetFontForLanguageCode(code);
        }
        // Ties the entry's views to its own language before it is made active: for the code "de"
        // they read below "languages.de".
        Util::SetDataProviderParent(child, "languages." + code);
        child.SetActive(true);
    }
    if (auto* layout = Get<engine::Layout>()) layout->Reposition();
}

}  // namespace game
