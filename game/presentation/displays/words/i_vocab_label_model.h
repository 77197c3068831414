#pragma once

#include "engine/scene/object.h"
#include "game/core/store/collections.h"

namespace game {

/// The words that things in a place are labelled with.
class IVocabLabelModel {
public:
    using Labels = Set<engine::Ref<engine::Object>>;

    virtual ~IVocabLabelModel() = default;

    /// The things whose labels are on; none while no labels may show.
    virtual Labels ActiveLabels() = 0;
    /// More than one is on, or the only one there is.
    virtual bool AllLabelsVisible() = 0;
    /// A thing that has a label. It is forgotten when it is destroyed.
    virtual void AddLabel(engine::Object& labelObject) = 0;
    virtual void TurnOnAll() = 0;
    virtual void TurnOffAll() = 0;
    virtual void TurnOn(engine::Object& labelObject) = 0;
    virtual void SetOnlyOn(engine::Object& labelObject) = 0;
    virtual void TurnOff(engine::Object& labelObject) = 0;
    virtual bool Enabled(engine::Object& labelObject) const = 0;
    /// Labels may show at all.
    virtual bool ShowLabels() const = 0;
    virtual void SetShowLabels(bool show) = 0;
    /// The button that switches them may.
    virtual bool ShowButton() const = 0;
    virtual void SetShowButton(bool show) = 0;
    /// The word of this id, in the language that the labels are in; empty when there is none.
    virtual std::string GetLabel(const std::string& id) const = 0;
    /// From hidden to the language of the course, to the player's, to hidden.
    virtual void RotateMode() = 0;
    /// They are in the player's language, not in that of the course.
    virtual bool Native() const = 0;
};

}  // namespace game
