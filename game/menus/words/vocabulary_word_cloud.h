#pragma once

#include "engine/widgets/layout/table.h"

namespace game {

/// Words in rows that break at the container's width, each row in its middle.
class VocabularyWordCloud : public engine::Table {
public:
    void Reposition() override;
    void RepositionCloud(const std::vector<engine::Object*>& children);

private:
    /// From `startId` to `endId`, both included.
    static void CenterWords(const std::vector<engine::Object*>& children, int startId, int endId, float centerAmount);
    float RowWidth() const;
};

}  // namespace game
