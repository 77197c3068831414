#pragma once

#include "engine/physics/collider.h"
#include "engine/widgets/tween.h"

namespace game {

// Components that only hold what others look up through them.

/// Marks an object for scenes made with it; it does nothing.
class TextBinder : public engine::Component {};

/// Tweens with which a part of a screen comes and goes.
class TweenReferences : public engine::Component {
public:
    std::vector<engine::Ref<engine::Tween>> tweensIn, tweensOut;

    static constexpr auto Fields() {
        return ListFields(engine::Field("tweensIn", &TweenReferences::tweensIn),
                          engine::Field("tweensOut", &TweenReferences::tweensOut));
    }
};

/// The object that a view copies for each of its labels.
class UILabelPrefabContainer : public engine::Component {
public:
    engine::Ref<engine::Object> LabelPrefab;

    static constexpr auto Fields() {
        return ListFields(engine::Field("LabelPrefab", &UILabelPrefabContainer::LabelPrefab));
    }
};

/// What animations and scripts of a scene refer to.
class UIScriptHelper : public engine::Component {
public:
    std::vector<engine::Ref<engine::Object>> transforms;
    std::vector<engine::Ref<engine::Collider>> rigidbodies;
    std::vector<engine::Ref<engine::Widget>> widgets;
    std::vector<engine::Ref<engine::Object>> gameObjects;
    std::vector<engine::Ref<engine::Tween>> tweenIns, tweenOuts;

    static constexpr auto Fields() {
        return ListFields(engine::Field("transforms", &UIScriptHelper::transforms),
                          engine::Field("rigidbodies", &UIScriptHelper::rigidbodies),
                          engine::Field("widgets", &UIScriptHelper::widgets),
                          engine::Field("gameObjects", &UIScriptHelper::gameObjects),
                          engine::Field("tweenIns", &UIScriptHelper::tweenIns),
                          engine::Field("tweenOuts", &UIScriptHelper::tweenOuts));
    }
};

}  // namespace game
