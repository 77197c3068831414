#pragma once

#include "engine/scene/object.h"

namespace game {

/// On a page that has had its answer: what it shows stays as it was while the page goes, though the answer may be
/// another language.
class LastLook : public engine::Component {
public:
    static void Keep(engine::Object& page) {
        if (!page.Get<LastLook>()) page.Add<LastLook>();
    }
    static bool IsKept(const engine::Component& view) { return view.object().GetAbove<LastLook>(); }
};

}  // namespace game
