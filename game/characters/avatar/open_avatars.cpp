/*
 * Ties the opening and closing of the library of people to the life of one object, and makes
 * bodies from it.
 */
#include "game/characters/avatar/open_avatars.h"

#include "game/characters/animation/eye_focus_view.h"

namespace game {

engine::Task<std::shared_ptr<OpenAvatars>> OpenAvatars::Open() {
    const auto ahead = co_await AvatarData::ReadBodiesAhead();
    co_await AvatarData::StartLoadingAvatarsAsync();
    // Made after the opening has succeeded, since its destructor closes the library. The private
    // constructor rules out make_shared.
    co_return std::unique_ptr<OpenAvatars>(new OpenAvatars);
}

engine::Object& OpenAvatars::CreateBody(const std::string& look, engine::Object* root) {
    engine::Object& body = AvatarData::CreateAvatar(look);
    body.SetParent(root);
    body.Add<EyeFocusView>();
    return body;
}

}  // namespace game
