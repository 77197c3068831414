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

/// A word in the scene, and the one label that all of them share.
class VocabInfo : public engine::Component {
public:
    std::string infoId, description;
    float width = 0;

    static constexpr engine::Vec3 labelOffset{0, 0.075f, 0};

    static constexpr auto Fields() {
        using engine::Field;
        return ListFields(Field("infoId", &VocabInfo::infoId), Field("description", &VocabInfo::description),
                          Field("width", &VocabInfo::width));
    }
};

}  // namespace game
