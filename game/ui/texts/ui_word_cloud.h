#pragma once

#include "engine/widgets/layout/table.h"

namespace game {

/// Lays its children out like the words of a text: from left to right, in rows as wide as its own widget, or as its
/// panel when it has none. `padding` lies round each. The object's place is the upper left corner, or the upper right one
/// of a mirrored page, where the rows end.
class UIWordCloud : public engine::Table {
public:
    /// Centres each row.
    bool centerCloudChildren = true;
    /// So many rows, each as long as its words need, for a list that moves sideways: a word that is dropped elsewhere
    /// leaves no gap, so that the next ones come into sight. 0 breaks the rows at its width.
    int longRows = 0;
    /// On a mirrored page the rows run from right to left: for lists, while a sentence keeps its order.
    bool isList = false;
    /// Its `WordScrambleOverlapCheck` runs after each layout; may be none.
    engine::Ref<engine::Object> boundsCheckObject;

    void Reposition() override;
    bool IsReadFromRight() const override { return mirrored && isList; }
    /// It becomes as large as the others here.
    void OnItemPlaced(engine::Object& word) override;
    void RepositionCloud(const std::vector<engine::Object*>& children);
    /// Its place stays free while it lies elsewhere, so that the others keep theirs.
    void KeepPlace(engine::Object& word) { kept_.emplace_back(word); }
    /// So high are its rows, in its parent's units, when the whole is shown at a scale.
    float HeightAt(float scale) const;
    /// Of one row, in its own units.
    float RowHeight() const;
    /// So many rows its words would take if they were broken at its width.
    int BrokenRows(float scale) const;
    /// With other words, in whatever order they come, they are never higher than this.
    float RoomFor(const std::vector<engine::Ref<engine::Object>>& words, float scale) const;
    /// Moves the children from one place to another, both included, to the right.
    static void CenterWords(const std::vector<engine::Object*>& children, size_t startId, size_t endId,
                            float centerAmount);

    static constexpr auto Fields() {
        return CombinedFields(Table::Fields(),
                              ListFields(engine::Field("centerCloudChildren", &UIWordCloud::centerCloudChildren),
                                         engine::Field("isList", &UIWordCloud::isList),
                                         engine::Field("boundsCheckObject", &UIWordCloud::boundsCheckObject)));
    }

private:
    struct Row {
        size_t begin = 0, end = 0;
        float top = 0, width = 0, height = 0;
    };
    /// It has no room behind what has filled its row so far.
    bool BeginsRow(const engine::Rect& word, float filled, float width) const;
    std::vector<Row> BrokenRows(const std::vector<engine::Rect>& words, float width) const;
    std::vector<Row> LongRows(const std::vector<engine::Rect>& words) const;
    void CloseGaps(std::vector<Row>& rows, std::vector<engine::Rect>& words,
                   const std::vector<engine::Object*>& children) const;
    std::vector<engine::Rect> BoundsOfWords() const;
    /// It has been dropped in another one.
    bool IsElsewhere(const engine::Object& word) const;
    /// All that have a place here.
    std::vector<engine::Object*> Words() const;
    bool IsHere(const engine::Object& word) const { return word.Parent() == &object(); }
    float HeightOf(const std::vector<engine::Rect>& words, float scale) const;
    std::vector<Row> Rows(const std::vector<engine::Rect>& words, float width) const;
    /// In its own units.
    float WidthAt(float scale) const;
    /// Of its widgets, in the child's own space, as large as it looks from here.
    engine::Rect BoundsOf(const engine::Object& child) const;

    std::vector<engine::Ref<engine::Object>> kept_;
};

}  // namespace game
