/*
 * Wires the password field and the background to this menu; a submitted text goes to `QAModel`,
 * and the menu closes.
 */
#include "game/devtools/qa/secrect_qa_menu_view.h"

#include "game/services/qa_model.h"

namespace game {

using engine::Bind;

void SecrectQaMenuView::Start() {
    init();
    SetVisible(false);
}

void SecrectQaMenuView::init() {
    // `init` may run more than once; a second listener would submit twice.
    if (const auto submit = Bind<&SecrectQaMenuView::OnPasswordSubmit>(this); input && !input->onSubmit.Has(submit))
        input->onSubmit.Add(submit);
    if (backgroundClose) backgroundClose->onClick.AddOnce(Bind<&SecrectQaMenuView::OnBackgroundClose>(this));
    BaseMenuView::init();
}

void SecrectQaMenuView::OnPasswordSubmit() {
    QAModel::Instance().UnlockQA(input->Text());
    Hide();
    // Emptied, so the next opening doesn't show the password.
    input->SetText("");
}

}  // namespace game
