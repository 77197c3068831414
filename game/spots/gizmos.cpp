#include "game/spots/gizmos.h"

#include "game/spots/art_code_contract.h"
#include "game/spots/text_hash.h"

namespace game {

engine::Color GizmoBase::GetColor() const {
    const ArtCodeContract* contract = Get<ArtCodeContract>();
    return contract ? ColorFromLabel(contract->label) : engine::Color{1, 0, 0, 1};
}

engine::Color GizmoBase::ColorFromLabel(std::string_view label) {
    return label.empty() ? engine::Color{1, 0, 1, 1} : ColorFromInt(TextHash(label));
}

engine::Color GizmoBase::ColorFromInt(uint32_t value) {
    const auto part = [&](int shift) { return float(value >> shift & 0xFF) / 255; };
    return {part(0), part(8), part(16), 1};
}

}  // namespace game
