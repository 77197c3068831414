/*
 * Lets the player choose a reminder time on three wheels and hands it to the notification service.
 * Start registers the wheels' items by key and reads the stored time into three strings. The first
 * frame that has items turns the wheels to those strings; later frames go the other way and copy
 * what each wheel has centered back into them. The button then sends the strings' values and
 * closes the menu.
 */
#include "game/menus/settings/set_daily_reminder_view.h"

#include "engine/text/number.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "game/core/store/provided.h"
#include "game/learning/game_config_model.h"
#include "game/learning/neighbours/i_notification_service.h"
#include "game/ui/effect_sounds.h"

namespace game {

namespace text = engine::text;

namespace {

/// Font sizes, the second as in the items' template.
constexpr float kChosen = 38, kOther = 30;

// Both ends are included. The texts must equal the names of the child objects, because AddItems
// looks the items up by them.
std::vector<std::string> Numbers(int from, int to) {
    std::vector<std::string> names;
    for (int i = from; i <= to; ++i) names.push_back(text::FromNumber(i));
    return names;
}

void Follow(const engine::Wheel* wheel, std::string& selected) {
    const engine::Object* item = wheel ? wheel->Centered() : nullptr;
    // A wheel with nothing in its middle leaves the last choice standing, and the sound plays only
    // when the name differs.
    if (!item || item->Name() == selected) return;
    selected = item->Name();
    EffectSounds::Instance().Play("turned wheel");
}

}  // namespace

void SetDailyReminderView::Start() {
    init();
    InitSettings();
}

void SetDailyReminderView::init() {
    BaseMenuView::init();
    if (setButton) setButton->onClick.AddOnce(engine::Bind<&SetDailyReminderView::SetTime>(this));
    Show();
    AddItems(TimeParent.Get(), "", Numbers(1, 12));
    // The prefix keeps the minutes apart from the hours: without it, minute "1" would replace hour
    // "1" in the same dictionary.
    AddItems(MinuteParent.Get(), "m", Numbers(0, 59));
    AddItems(PeriodParent.Get(), "", {"AM", "PM"});
}

void SetDailyReminderView::AddItems(const engine::Object* parent, const std::string& keyPrefix,
                                    const std::vector<std::string>& names) {
    for (const std::string& name : names)
        if (engine::Object* item = parent ? parent->Child(name) : nullptr) centerable[keyPrefix + name] = item;
}

void SetDailyReminderView::InitSettings() {
    const int time = GameConfigModel::Instance().practiceReminderTime();
    const int hours = time / 60;
    // The stored time is in minutes from midnight: 815 gives 13 hours, so "1", "35" and "PM"; 0
    // gives "12", "0" and "AM".
    selectedHour = text::FromNumber(hours == 0 ? 12 : hours > 12 ? hours - 12 : hours);
    selectedMinute = text::FromNumber(time % 60);
    selectedPeriod = hours >= 12 ? "PM" : "AM";
}

void SetDailyReminderView::CenterOn(engine::Wheel* wheel, const std::string& key) {
    const auto* item = centerable.Find(key);
    if (wheel && item && *item) wheel->CenterOn(**item);
}

void SetDailyReminderView::ShowChosen() {
    const auto show = [](const engine::Object* item, float size, const engine::Color& color) {
        auto* label = item ? item->Get<engine::Label>() : nullptr;
        if (!label) return;
        label->SetFontSize(size);
        label->SetColor(color);
    };
    const std::array wheels{hour, minute, period};
    for (size_t i = 0; i < wheels.size(); ++i) {
        engine::Object* item = wheels[i] ? wheels[i]->Centered() : nullptr;
        // Labels are touched only when the middle item changes. The old one is set back first,
        // then the new one is made to stand out.
        if (chosen_[i] == item) continue;
        show(chosen_[i].Get(), kOther, engine::Color::Hex(0x4C6074));
        show(item, kChosen, engine::Color::Hex(0x17324D));
        chosen_[i] = item;
    }
}

void SetDailyReminderView::Frame() {
    if (centerable.empty()) return;
    ShowChosen();
    // Runs once, then returns before Follow, which could otherwise read the item centered before
    // the turn and overwrite the stored time.
    if (!std::exchange(preCentered, true)) {
        CenterOn(hour.Get(), selectedHour);
        CenterOn(minute.Get(), "m" + selectedMinute);
        CenterOn(period.Get(), selectedPeriod);
        return;
    }
    Follow(hour.Get(), selectedHour);
    Follow(minute.Get(), selectedMinute);
    Follow(period.Get(), selectedPeriod);
}

// Stays on the twelve-hour clock, which is why SetTime passes the period along. Text that is no
// number gives 0.
int SetDailyReminderView::GetHourInt() const { return text::ParseInt(selectedHour).value_or(0); }
int SetDailyReminderView::GetMinuteInt() const { return text::ParseInt(selectedMinute).value_or(0); }

void SetDailyReminderView::SetTime() {
    // A second call does nothing, so one view sets up the reminder at most once.
    if (std::exchange(isSet_, true)) return;
    Provided<INotificationService>::Instance().SetupDailyReminder(GetHourInt(), GetMinuteInt(), selectedPeriod);
    Close();
}

}  // namespace game
