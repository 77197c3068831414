#pragma once

#include <array>

#include "engine/widgets/layout/wheel.h"
#include "game/core/store/collections.h"
#include "game/ui/menus/base_menu_view.h"

namespace game {

/// The time of the daily reminder, on three wheels. Their items are named "1" to "12", "0" to "59", "AM" and "PM".
class SetDailyReminderView : public BaseMenuView {
public:
    engine::Ref<engine::Wheel> hour, minute, period;
    engine::Ref<engine::Object> TimeParent, MinuteParent, PeriodParent;
    engine::Ref<engine::Button> setButton;

    void init() override;
    /// Takes the time that was set before.
    void InitSettings();
    void SetHour(const std::string& value) { selectedHour = value; }
    void SetMinute(const std::string& value) { selectedMinute = value; }
    void SetPeriod(const std::string& value) { selectedPeriod = value; }
    const std::string& GetHour() const { return selectedHour; }
    const std::string& GetMinute() const { return selectedMinute; }
    const std::string& GetPeriod() const { return selectedPeriod; }
    int GetHourInt() const;
    int GetMinuteInt() const;
    /// Sets the reminder and closes.
    void SetTime();

    static constexpr auto Fields() {
        using engine::Field;
        using V = SetDailyReminderView;
        return CombinedFields(
            BaseMenuView::Fields(),
            ListFields(Field("hour", &V::hour), Field("minute", &V::minute), Field("period", &V::period),
                       Field("TimeParent", &V::TimeParent), Field("MinuteParent", &V::MinuteParent),
                       Field("PeriodParent", &V::PeriodParent), Field("setButton", &V::setButton)));
    }

protected:
    void Start() override;
    void Frame() override;

private:
    void AddItems(const engine::Object* parent, const std::string& keyPrefix, const std::vector<std::string>& names);
    void CenterOn(engine::Wheel* wheel, const std::string& key);
    /// What the wheels have in their middles stands out.
    void ShowChosen();

    std::string selectedHour = "3", selectedMinute = "0", selectedPeriod = "PM";
    /// By the hour, "m" and the minute, "AM" and "PM".
    Dictionary<std::string, engine::Ref<engine::Object>> centerable;
    std::array<engine::Ref<engine::Object>, 3> chosen_;
    bool preCentered = false;
    bool isSet_ = false;
};

}  // namespace game
