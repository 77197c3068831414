/*
 * Keeps a computed key announced through two kinds of listeners: one on each key it depends on,
 * which passes the change on, and one on the computed key itself, which takes them all off once
 * the key holds something else.
 */
#include "game/core/store/composite_evaluator.h"

namespace game {

using engine::Bind;

void CompositeEvaluator::Create(std::string key, Globals::CompositeVariable composite,
                                List<std::string> sensitivityList) {
    const std::shared_ptr<CompositeEvaluator> evaluator(
        new CompositeEvaluator(std::move(key), std::move(composite), std::move(sensitivityList)));
    Globals& globals = Globals::Instance();
    // The arguments were moved into the evaluator, so its own members are read from here on.
    globals.Set(evaluator->key_, evaluator->composite_, false);
    globals.AddListener(evaluator->key_, Bind<&CompositeEvaluator::SelfChangeListener>(evaluator), false);
    for (const std::string& key : evaluator->keysWeAreListeningTo_)
        globals.AddListener(key, Bind<&CompositeEvaluator::Listener>(evaluator), false);
}

void CompositeEvaluator::Listener() { Globals::Instance().Notify(key_); }

void CompositeEvaluator::SelfChangeListener() {
    Globals& globals = Globals::Instance();
    const auto self = shared_from_this();
    const auto held = globals.GetRaw(key_).Object<Globals::CompositeVariable>();
    // Listener's own announcements arrive here too; the composite is still in place then, and
    // nothing ends.
    if (held && *held == composite_) return;
    for (const std::string& key : keysWeAreListeningTo_)
        globals.RemoveListener(key, Bind<&CompositeEvaluator::Listener>(self));
    globals.RemoveListener(key_, Bind<&CompositeEvaluator::SelfChangeListener>(self));
}

}  // namespace game
