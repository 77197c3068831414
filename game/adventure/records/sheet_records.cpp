/*
 * Gives three plain kinds of sheet record their text form, and on resolving puts labels into the
 * adventure's shared table and a screen's media names into a list.
 */
#include "game/adventure/records/sheet_records.h"

#include "engine/core/log.h"
#include "game/adventure/adv_model.h"

namespace game {

using engine::Format;

std::string ConfigDataVO::ToString() const { return Format("[ConfigData id={}, value = {}]", id(), value); }

void LabelVO::ResolveData() {
    auto& labels = AdvModel::Instance().labelValues;
    // The first label with an id keeps it; a later one is logged and changes nothing.
    if (labels.Has(id())) return engine::Log::Error("Label: {} already defined.", id());
    labels[id()] = translation;
}
std::string LabelVO::ToString() const { return Format("[LabelData id={}, translation = {}]", id(), translation); }

void ScreenDataVO::ResolveData() {
    // Names are appended, so a second call would list them twice.
    for (std::string& name : parsePipes(media)) mediaList.push_back(std::move(name));
}
std::string ScreenDataVO::ToString() const { return Format("[ScreenData id={}, media = {}]", id(), media); }

}  // namespace game
