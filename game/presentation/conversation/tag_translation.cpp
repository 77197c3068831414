#include "game/presentation/conversation/tag_translation.h"

namespace game {

void TagTranslation::OnClick() {
    if (translation->Text().empty()) return;
    const bool isTranslated = word->object().IsActiveSelf();
    word->object().SetActive(!isTranslated);
    translation->object().SetActive(isTranslated);
}

}  // namespace game
