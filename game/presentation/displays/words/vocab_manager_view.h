#pragma once

#include "engine/widgets/label.h"
#include "game/presentation/displays/words/vocab_label_tag.h"
#include "game/presentation/displays/words/vocab_label_view.h"
#include "game/ui/texts/label_text.h"

namespace game {

/// Shows the words of the things in the place, below its own object, from the template of the `UILabelPrefabContainer`
/// beside it. Each follows its thing, and is hidden while that is far away or behind something. Nearer ones lie over
/// those farther away, which make room for them.
class VocabManagerView : public engine::Component {
public:
    /// After the camera has found its place.
    static constexpr int kLateOrder = 11;

    /// In metres.
    float maxDistance = 10;

    /// Brings the labels in line with the model.
    void SetLabels();
    void TurnLabelOn(engine::Object& target);
    void TurnLabelOff(engine::Object& target);
    void DestroyLabel(engine::Object& target);
    /// Destroys them all; they are made again when they are turned on.
    void Clear();

protected:
    void Start() override;
    void LateFrame() override;

private:
    struct LabelParts {
        engine::Ref<engine::Object> target;
        engine::Ref<engine::Object> labelObj;
        engine::Ref<VocabLabelView> view;
        /// The uppermost first.
        std::vector<engine::Ref<engine::Widget>> widgets;
        std::vector<std::pair<engine::Ref<engine::Label>, LabelText>> labels;
        float distance = 0;
        /// How much of it can be seen, 0..1.
        float shown = 0;
        /// Its thing is near and in sight.
        bool isWanted = false;
    };
    using Parts = std::shared_ptr<LabelParts>;

    void OnReady();
    Parts Find(const engine::Object& target) const;
    static void SetupLabel(LabelParts& parts, engine::Object& target, engine::Object& label);
    static void SetText(LabelParts& parts);
    static void Show(LabelParts& parts, bool isInSight);
    void SortLabels();
    static void SortWidgetsOnDepth(std::vector<engine::Ref<engine::Widget>>& widgets);
    /// Of people, in the space of this object.
    std::vector<engine::Rect> Heads() const;
    void MakeRoom() const;

    engine::Ref<engine::Object> template_;
    /// In the order in which they were made, and from near to far.
    std::vector<Parts> labels_, sortedLabels_;
    bool orderDirty_ = false;
};

}  // namespace game
