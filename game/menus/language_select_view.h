#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// The native languages to choose from, an entry each, as children of its object. The player's own is chosen from the
/// start: "runtime.native_language.choice" has its code, and "this.chosen" is true for its entry.
class LanguageSelectView : public engine::Component {
public:
    /// What each entry is a copy of. Its views find the language below "this.", and its font view gets the language's
    /// font.
    engine::Ref<engine::Object> entry;

    void OnOptionsChanged(const Set<std::string>& ids);

    static constexpr auto Fields() { return ListFields(engine::Field("entry", &LanguageSelectView::entry)); }

protected:
    void Start() override;

private:
    static void ChoosePresent();
};

}  // namespace game
