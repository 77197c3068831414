#pragma once

#include "game/characters/avatar/looks/avatar_data.h"

namespace game {

/// The library of people, open for as long as this lives, for who makes the people of a place.
class OpenAvatars {
public:
    /// Holds up no frame. Fails when the library can't be opened.
    static engine::Task<std::shared_ptr<OpenAvatars>> Open();
    OpenAvatars(const OpenAvatars&) = delete;
    ~OpenAvatars() { AvatarData::EndLoadingAvatars(); }

    /// Somebody below `root`, dressed by a look, who can look at others; see `AvatarData::CreateAvatar`.
    static engine::Object& CreateBody(const std::string& look, engine::Object* root);

private:
    OpenAvatars() = default;
};

}  // namespace game
