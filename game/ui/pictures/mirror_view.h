#pragma once

#include "engine/scene/object.h"

namespace game {

/// Turns a page round for a language that is written from right to left: what lies below its object changes sides, with
/// the pictures that point somewhere. Texts and pictures stay readable. It follows the player's language.
class MirrorView : public engine::Component {
public:
    /// The key of a language's code, for a part of a page that is in that language and not in the player's.
    std::string language;

    static constexpr auto Fields() { return ListFields(engine::Field("language", &MirrorView::language)); }

    /// Once more gives what was there before. For objects that come below a mirrored page later.
    static void Mirror(engine::Object& root);

protected:
    void Start() override;

private:
    void Update();

    bool isMirrored_ = false;
};

/// Beside a label on such a page: its text changes sides too, also in a language that is written from left to right.
class MirroredText : public engine::Component {};

/// What lies below it keeps its order, as digits do.
class KeepsOrder : public engine::Component {};

}  // namespace game
