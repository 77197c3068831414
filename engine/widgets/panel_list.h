#pragma once

#include "engine/widgets/panel.h"

namespace engine {

/// All panels and widgets that are on: says which widget belongs to which panel, and hands the panels' batches to the
/// renderer. Anything that changes who draws what, or in which order, calls `MarkChanged`.
class PanelList : public FlatSource {
public:
    static PanelList& Instance();
    PanelList() = default;
    ~PanelList() override;
    void Begin();

    void Add(Panel& panel);
    void Remove(Panel& panel);
    void Add(Widget& widget);
    void Remove(Widget& widget);
    void MarkChanged() { changed_ = true; }

    /// Lower first, as they are drawn.
    const std::vector<Panel*>& Panels();

    void Collect(const Camera& camera, std::vector<const FlatBatch*>& out) override;
    void CollectCovers(const Camera& camera, std::vector<FlatCover>& out) override;

    /// Grows with every object, widget or panel that is made or moved to another parent: what was found above a widget
    /// holds for as long as it stays.
    static uint64_t TreeVersion() { return components_ + Object::TreeVersion(); }
    static uint64_t CountNew() { return ++components_; }

private:
    void Arrange();
    void Update();
    void Order();
    void Sort();
    void FollowTree();
    void GivePanels();
    /// What widgets are sorted by.
    static std::pair<int, uint64_t> PlaceOf(const Widget* widget) { return {widget->depth_, widget->order_}; }

    std::vector<Panel*> panels_;
    std::vector<Widget*> widgets_;
    bool changed_ = true;
    uint64_t sortedFor_ = 0;
    uint64_t updatedIn_ = ~uint64_t(0);
    static inline uint64_t components_ = 1;
};

/// Does an object come before another one, reading the tree from its top?
bool IsBefore(const Object& a, const Object& b);

}  // namespace engine
