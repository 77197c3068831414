/*
 * Builds one button for each skill level in the configuration, once at the start. A button carries
 * its choice as a command text, which its CommandView holds.
 */
#include "game/map/places/skill_select_popup_view.h"

#include "engine/core/log.h"
#include "engine/text/text.h"
#include "engine/widgets/touch/activation.h"
#include "game/core/store/globals.h"
#include "game/core/store/string_table.h"
#include "game/ui/input/command_view.h"
#include "game/ui/texts/string_view.h"

namespace game {

using engine::Log;
using engine::text::Empty;

void SkillSelectPopupView::Start() {
    if (!LevelButtonGrid || !ButtonTemplate) return Log::Error("There is no place for the skill levels of {}", Name());
    Globals& globals = Globals::Instance();
    const std::string opens =
        engine::text::Lower(globals.Get<std::string>("sheet.config.open_adventure_on_skill_select.value"));
    const auto levels = globals.Get<std::string>("sheet.config.skill_level_info.value");
    // Levels are parted by "||", their text and activity by "|": "x|a1||y|b1" gives two buttons,
    // and the first has the command "set_skill a1 true" if the setting is "True".
    for (const std::string& level : engine::text::Split(levels, "||", Empty::Drop)) {
        const auto parts = engine::text::Split(level, "|");
        // A faulty entry is logged and left out, and the others still appear.
        if (parts.size() < 2) {
            Log::Error("A skill level needs a text and an activity: {}", level);
            continue;
        }
        engine::Object& choice = engine::widgets::AddChild(LevelButtonGrid->object(), *ButtonTemplate);
        if (auto* text = choice.GetBelow<StringView>(true)) text->variable = StringTable::KeyOf(parts[0]);
        if (auto* button = choice.GetBelow<CommandView>(true)) button->command = "set_skill " + parts[1] + " " + opens;
        choice.SetActive(true);
    }
    // Once, after all buttons are in.
    LevelButtonGrid->Reposition();
}

}  // namespace game
