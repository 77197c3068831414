#pragma once

#include "engine/widgets/label.h"
#include "engine/widgets/touch/touch_target.h"

namespace engine {

class PopupList;

/// The pattern of a row in a `PopupList`: an inactive object with a `TouchArea`.
class PopupRow : public Component, public TouchTarget {
public:
    Ref<Label> label;
    /// Active in the row of the chosen item; may be none.
    Ref<Object> mark;

    void OnClick() override;
    void OnSelect(bool selected) override;
    void OnKey(Key key) override;
    KeyUse UseOfKeys() const override { return KeyUse::Press; }

    static constexpr auto Fields() {
        return ListFields(Field("label", &PopupRow::label), Field("mark", &PopupRow::mark));
    }

private:
    friend class PopupList;
    Ref<PopupList> list_;
    std::string item_;
};

/// Shows one of several texts; a click opens the list of all, where the player chooses another. Its object needs a
/// `TouchArea`.
class PopupList : public Component, public TouchTarget {
public:
    std::vector<std::string> items;
    /// Shows the value; may be none.
    Ref<Label> label;
    /// What opens, inactive at first. It is moved inside the screen.
    Ref<Object> list;
    /// Copied for each item, beside itself.
    Ref<PopupRow> row;

    const std::string& Value() const { return value_; }
    /// Also one that isn't among the items. Raises no notice.
    void SetValue(std::string_view value);

    void Open();
    void Close();
    bool IsOpen() const { return list && list->IsActiveSelf(); }
    /// What a click on its row does: the list closes, and the notice comes, also for the item that was there.
    void Choose(std::string_view item);

    /// After the player has chosen.
    CallbackList<void()> onChange;
    /// The list whose notice runs now.
    static PopupList* Current();

    void OnClick() override;
    void OnSelect(bool selected) override;
    void OnKey(Key key) override;
    KeyUse UseOfKeys() const override { return KeyUse::Own; }

    static constexpr auto Fields() {
        return ListFields(Field("items", &PopupList::items), Field("value", &PopupList::value_),
                          Field("label", &PopupList::label), Field("list", &PopupList::list),
                          Field("row", &PopupList::row));
    }

protected:
    void Created() override;
    void Disabled() override { Close(); }

private:
    std::string value_;
    std::vector<Ref<Object>> rows_;
};

}  // namespace engine
