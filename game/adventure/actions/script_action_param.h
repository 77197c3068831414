#pragma once

#include <array>

#include "game/adventure/records/script_content_vo.h"
#include "game/adventure/records/script_item_vo.h"

namespace game {

class ResourceVO;

/// What a parameter's cell is read as.
enum class ScriptActionParamType { None, Actor, Text, Float, Int, Bool, Line, Lines, LineGroups, Item, Resource };

/// One parameter of an action. Only the field of its type is filled.
struct ScriptActionParam {
    using Lines = List<std::shared_ptr<ScriptContentVO>>;

    std::shared_ptr<ActorVO> Actor;
    std::string String;
    int Integer = 0;
    bool Boolean = false;
    float Float = 0;
    Lines ScriptContents;
    List<Lines> categories;
    std::shared_ptr<ScriptItemVO> ScriptItem;
    std::shared_ptr<ResourceVO> resource;

    /// The only line, or none.
    std::shared_ptr<ScriptContentVO> ScriptContent() const {
        return ScriptContents.size() == 1 ? ScriptContents.front() : nullptr;
    }
};

/// What an action is made of.
struct ScriptActionArguments {
    /// The element's actor, or none.
    std::shared_ptr<ActorVO> actor;
    std::array<ScriptActionParam, 5> params;
};

}  // namespace game
