#pragma once

namespace game {

/// Does what the shown push message asks for: opens the page before an adventure or a pronunciation lesson, the word
/// book at a word, or a web page. Nothing else can be asked, and what is incomplete gets a warning.
void RunRemoteMessageData();

}  // namespace game
