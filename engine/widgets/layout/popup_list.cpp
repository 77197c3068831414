/*
 * Runs a drop-down choice. `Open` copies the pattern row for each item, lays the copies out and
 * moves the list inside the screen; `Close` hides the list and destroys the copies. A row passes
 * its click, its selection and Escape on to the list that made it, and `Choose` takes the value
 * over, closes the list and then raises `onChange`.
 */
#include "engine/widgets/layout/popup_list.h"

#include "engine/core/log.h"
#include "engine/widgets/layout/layout.h"
#include "engine/widgets/notifying.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/touch/key_focus.h"
#include "engine/widgets/touch/touch_events.h"
#include "engine/widgets/ui_root.h"

namespace engine {

void PopupRow::OnClick() {
    if (PopupList* list = list_.Get()) list->Choose(std::string(item_));
}

void PopupRow::OnSelect(bool selected) {
    if (PopupList* list = list_.Get()) list->OnSelect(selected);
}

void PopupRow::OnKey(Key key) {
    if (PopupList* list = list_.Get(); list && key == Key::Escape) list->OnKey(key);
}

PopupList* PopupList::Current() { return Notifying<PopupList>::Now(); }

void PopupList::Created() {
    Close();
    // Brings the label in line with a value that came in through the fields.
    SetValue(std::string(value_));
}

void PopupList::SetValue(std::string_view value) {
    value_ = value;
    if (label) label->SetText(value_);
}

void PopupList::Open() {
    if (!list || !row) return Log::Error("The list \"{}\" has nothing to open", Name());
    // Rows of an earlier opening go first, or the items would be there twice.
    Close();
    const Object& pattern = row->object();
    for (const std::string& item : items) {
        Object& copy = Instantiate(pattern, pattern.Parent());
        rows_.emplace_back(copy);
        PopupRow& made = *copy.Get<PopupRow>();
        made.list_ = this;
        made.item_ = item;
        if (made.label) made.label->SetText(item);
        if (made.mark) made.mark->SetActive(item == value_);
        copy.SetActive(true);
    }
    list->SetActive(true);
    // At once instead of at the next pass, since `ConstrainInside` below needs the rows in their
    // places to measure the list.
    if (Layout* layout = pattern.Parent() ? pattern.Parent()->Get<Layout>() : nullptr) layout->Reposition();
    const UiRoot* root = object().GetAbove<UiRoot>();
    if (const Panel* screen = root ? root->Get<Panel>() : nullptr) screen->ConstrainInside(*list);
}

void PopupList::Close() {
    if (list) list->SetActive(false);
    // The member is emptied first, so a `Close` called while the rows are being switched off finds
    // none left to destroy.
    for (const Ref<Object>& made : std::exchange(rows_, {})) {
        // Out of the way at once, for whoever lays out or counts what is there.
        if (!made) continue;
        made->SetActive(false);
        Destroy(made.Get());
    }
}

void PopupList::Choose(std::string_view item) {
    SetValue(item);
    Close();
    // While this stands, `Current` tells the listeners of `onChange` which list is speaking.
    const Notifying<PopupList> now(*this);
    onChange();
}

void PopupList::OnClick() { IsOpen() ? Close() : Open(); }

void PopupList::OnSelect(bool selected) {
    // It closes once neither it nor a row is selected. A click on a row comes next.
    const Object* now = TouchEvents::Instance().Selected();
    // The list's own object counts as well as what lies below the opened part, so going from the
    // button to a row keeps it open.
    const bool isHere = now == &object() || (now && list && now->IsBelow(*list));
    if (!selected && !isHere) Close();
}

void PopupList::OnKey(Key key) {
    if (key == Key::Escape && IsOpen()) {
        Close();
        BackKey::Take();
    }
    if (KeyFocus::IsPress(key)) OnClick();
}

}  // namespace engine
