/*
 * Checks a scene's rules when the load event comes and passes the verdict to the adventure's
 * state.
 */
#include "game/spots/art_code_rules_info.h"

#include "engine/assets/resources.h"
#include "game/adventure/adv_event.h"
#include "game/adventure/adv_finite_controller.h"
#include "game/core/events/dispatcher.h"

namespace game {

bool ArtCodeRulesInfo::CheckRules(ILog* log) {
    const auto text = rules.empty() ? std::nullopt : engine::Resources::Instance().LoadText(rules);
    return text && ArtCodeEnforcer::Instance().CheckRules(text, log);
}

void ArtCodeRulesInfo::Start() {
    // Only an object without a parent asks to be kept; a child shares the fate of its parent.
    if (!object().Parent()) object().KeepAcrossScenes();
}

void RulesCheckView::Start() {
    artCodeRulesInfo = Get<ArtCodeRulesInfo>();
    Dispatcher::Instance().AddListener(AdvEvent::LOAD_COMPLETE_CHECK_RULES,
                                       engine::Bind<&RulesCheckView::OnLevelChange>(this));
}

void RulesCheckView::OnLevelChange() {
    // Missing rules count as failed, so the flow gets an answer in either case.
    const bool passed = artCodeRulesInfo.Get() && artCodeRulesInfo->CheckRules(&QRTLog::Instance());
    AdvFiniteController::main().state().RuleCheckComplete(passed);
}

}  // namespace game
