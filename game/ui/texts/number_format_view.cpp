/*
 * `Start` subscribes one listener to the number's key and, if the format is in the store too, to
 * that key as well, so a change of either writes the text anew. The provider has to be injected
 * before, since the subscriptions go through it.
 */
#include "game/ui/texts/number_format_view.h"

#include "game/ui/texts/number_format.h"
#include "game/ui/texts/string_key.h"
#include "game/ui/util.h"

namespace game {

void NumberFormatView::Start() {
    Util::InjectProvider(*this);
    valueKey_ = StringKey(variable);
    const auto listener = engine::Bind<&NumberFormatView::Listener>(this);
    if (formatFromVariable) dataProvider->AddListener(format, listener);
    dataProvider->AddListener(valueKey_, listener);
}

void NumberFormatView::Listener() {
    const std::string pattern = formatFromVariable ? dataProvider->Get<std::string>(format) : format;
    const double number = dataProvider->Get<double>(valueKey_);
    text_.Show(Get<engine::Label>(), isTimeValue ? FormatInterval(pattern, number) : FormatNumber(pattern, number));
}

}  // namespace game
