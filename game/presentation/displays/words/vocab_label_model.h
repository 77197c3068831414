#pragma once

#include "engine/core/instances.h"
#include "game/presentation/displays/words/i_vocab_label_model.h"

namespace game {

/// Events of the shared dispatcher, without payload.
struct VocabLabelModelEvent {
    /// Other labels are on, or they are in the other language, or may show, or not.
    static constexpr std::string_view SELECTION_CHANGED = "VocabLabelModel.SELECTION_CHANGED";
    static constexpr std::string_view BUTTON_VISIBILITY = "VocabLabelModel.BUTTON_VISIBILITY";
};

/// One for the whole run.
class VocabLabelModel : public IVocabLabelModel {
public:
    static VocabLabelModel& Instance() { return engine::Single<VocabLabelModel>(); }

    Labels ActiveLabels() override;
    bool AllLabelsVisible() override;
    void AddLabel(engine::Object& labelObject) override { allLabels_.Add(labelObject); }
    void TurnOnAll() override;
    void TurnOffAll() override;
    void TurnOn(engine::Object& labelObject) override;
    void SetOnlyOn(engine::Object& labelObject) override;
    void TurnOff(engine::Object& labelObject) override;
    bool Enabled(engine::Object& labelObject) const override;
    bool ShowLabels() const override { return showLabels_; }
    void SetShowLabels(bool show) override;
    bool ShowButton() const override { return showButton_; }
    void SetShowButton(bool show) override;
    std::string GetLabel(const std::string& id) const override;
    void RotateMode() override;
    bool Native() const override { return useNative_; }

private:
    /// Things of earlier adventures.
    void DropDead();

    Labels allLabels_, activeLabels_;
    bool useNative_ = false;
    bool showLabels_ = true;
    bool showButton_ = true;
};

}  // namespace game
